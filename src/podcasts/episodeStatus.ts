import { formatDate } from '@/i18n/format/formatDate';
import { secondsPrettier } from '@/i18n/format/secondsPrettier';
import { t } from '@/i18n/locale';

interface Episode {
  /** In seconds; 0 when nobody knows. */
  readonly duration: number;
  readonly published: number;
}

/** What is left of an episode or how long it is, and when it came out. */
export function describeEpisodeStatus({ duration, published }: Episode, progress = 0): string {
  return [describeLength(duration, progress), formatDate(published, 'PP')].filter(Boolean).join(' . ');
}

function describeLength(duration: number, progress: number): string {
  if (progress === 1) return t('podcast.detailsScreen.played');
  if (!duration) return '';
  if (progress === 0) return secondsPrettier(duration);
  const minutes = Math.round(duration / 60);
  return t('podcast.detailsScreen.minutesLeftCount', { count: Math.max(1, Math.round(minutes * (1 - progress))) });
}
