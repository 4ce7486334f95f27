/*
 * Lists the podcast episodes that were begun and not finished; a press plays one, a swipe takes it
 * off. The progress store gives the ids, a database query turns them into records, and each card
 * finds its own show and the fraction heard. A swipe writes to that same store, so the ids change
 * and the list follows by itself. A refresh works through the query's key.
 */
import { keepPreviousData } from '@tanstack/react-query';
import { type ComponentType, useCallback, useEffect, useMemo, useState } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { usePodcastInfoStore } from '@/account/stores/progress';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { NavigationService } from '@/core/navigation/NavigationService';
import { toError } from '@/core/toError';
import {
  findPodcastEpisodesByIds,
  getPodcastForEpisode,
  type PodcastEpisode,
  type PodcastRecord,
} from '@/data/queries/podcasts';
import { useDatabase, useDatabaseQuery } from '@/data/queries/useDatabaseQuery';
import { useTranslate } from '@/i18n/LocaleProvider';
import { usePodcastFromEpisode, withPodcastEpisode } from '@/podcasts/queries';
import { ContentListThumbItem } from '@/talks/cards/ContentListThumbItem';
import type { CardFields } from '@/talks/cards/card';
import { FILTERS_ENUM, type ListName } from '@/talks/cards/filters';
import { fromHttpToHttps } from '@/ui/fromHttpToHttps';
import { BegunList } from './kit/BegunList';
import { useLibraryRefresh } from './kit/useLibraryRefresh';
import { useSourceContext } from './kit/useSourceContext';

const SMALLEST_SHOWN = 0.03; // a begun episode shows that it was begun

/** How much of an episode was heard, as its card draws it; undefined for none. */
export function shownProgress(stored: unknown): number | undefined {
  // The stored value may be a number or a text. A missing one becomes "undefined", which parses to
  // no number and so counts as none.
  const fraction = Number.parseFloat(String(stored));
  if (Number.isNaN(fraction) || fraction < 0) return undefined;
  // Keeps the bar between 0.03 and 1: a stored 0.01 is drawn as 0.03, and 1.2 as 1.
  return Math.min(1, Math.max(SMALLEST_SHOWN, fraction));
}

export function usePodcastProgressInfo(episodeId: string | undefined): number | undefined {
  // Picks out a single number, so a card is drawn again only when its own fraction changes, not at
  // each step of another episode.
  return usePodcastInfoStore(({ progress }) =>
    episodeId === undefined ? undefined : shownProgress(progress[episodeId]),
  );
}

interface EpisodeCardProps extends CardFields {
  readonly podcastEpisode: PodcastEpisode;
  readonly podcast?: PodcastRecord | null;
  readonly onPress: (episode: PodcastEpisode, index: number, source: string) => void;
}

/** Adds the show that an episode belongs to. */
export function withPodcastFromEpisode<P extends { readonly podcastEpisode: PodcastEpisode }>(
  Card: ComponentType<P & { readonly podcast?: PodcastRecord | null }>,
) {
  // A component of its own, since the look-up of the show is a hook and has to run once for each
  // card.
  return function WithPodcastFromEpisode(props: P) {
    const { data } = usePodcastFromEpisode(String(props.podcastEpisode.id));
    return <Card {...props} podcast={data} />;
  };
}

function EpisodeCard({ podcastEpisode, podcast, onPress, ...card }: EpisodeCardProps) {
  const id = String(podcastEpisode.id);
  const progress = usePodcastProgressInfo(id);
  // Nothing is drawn until the show is known, nor when there is none. This stands after the hook,
  // which must run at every drawing.
  if (!podcast) return null;
  // An address of blanks alone is trimmed to an empty text and counts as no picture.
  const picture = podcast.imageUrl16x9?.trim();
  return (
    <ContentListThumbItem
      {...card}
      contentId={id}
      title={podcastEpisode.title}
      imageUrl={picture ? fromHttpToHttps(picture) : undefined}
      progress={progress}
      onPress={(_id, index, source) => onPress(podcastEpisode, index, source)}
    />
  );
}

/** The card of an episode, given as its record or its id. */
export const ContentListThumbItemPodcast = withPodcastEpisode(withPodcastFromEpisode(EpisodeCard));

/**
 * Any value not above 0 drops out of the begun list, and one below 0 also draws no progress; -1
 * does both. It reads the store outside of drawing, so one function serves all the cards.
 */
const forget = (id: string) => usePodcastInfoStore.getState().progressSet(id, -1);
const openPodcasts = (sourceContext: string) => NavigationService.navigateToPodcastList({ sourceContext });

/** Begun and not finished, the one heard last first. */
function useBegunEpisodeIds(): readonly string[] {
  // The selector builds a new array each time it runs. Comparing the members keeps the old array
  // while the ids are the same, so the query key and the memos below hold still.
  return usePodcastInfoStore(
    useShallow(({ history, progress }) =>
      history
        .map(({ id }) => String(id))
        .filter((id) => {
          // An episode in the history without progress counts as 0 and is left out, as is a
          // finished one at 1; 0.5 stays. The order is that of the history.
          const fraction = Number(progress[id] ?? 0);
          return fraction > 0 && fraction < 1;
        }),
    ),
  );
}

export function UserActivityListKeepListeningConnected() {
  return <UserActivityListKeepListening listItemsIds={useBegunEpisodeIds()} />;
}

interface Props {
  readonly listItemsIds: readonly string[];
  readonly listName?: ListName;
}

export function UserActivityListKeepListening({ listItemsIds: ids, listName = FILTERS_ENUM.KEEP_LISTENING }: Props) {
  const t = useTranslate();
  const sourceContext = useSourceContext();
  const database = useDatabase();
  // The refresh wants to know whether the query is busy, and the query's key needs the refresh's
  // nonce. State breaks the circle: the effect below fills it in after each change.
  const [isBusy, setBusy] = useState(true);
  const refresh = useLibraryRefresh({ mode: 'server', isBusy });
  // A new nonce or other ids make a new key and so a new read; the previous rows stay on the
  // screen until it answers.
  const {
    data: rows,
    isFetching,
    error,
  } = useDatabaseQuery(
    ['podcastEpisodes', refresh.refreshNonce, ids],
    (open) =>
      findPodcastEpisodesByIds(open, ids).catch((error) => {
        // Logged here and thrown on, so that the query still ends in an error. With retries off,
        // one failed read makes one report.
        const context = { episodeIds: ids, location: 'UserActivityListKeepListening.fetch' };
        ErrorTracker.logError(toError(error), { context });
        throw error;
      }),
    { placeholderData: keepPreviousData, retry: false },
  );
  useEffect(() => setBusy(isFetching), [isFetching]);
  // Rows kept from the previous key may still hold an episode that was just swiped away; this
  // drops it at once, without waiting for the read.
  const shown = useMemo(() => (rows ?? []).filter(({ id }) => ids.includes(String(id))), [rows, ids]);

  const open = useCallback(
    async ({ id }: PodcastEpisode) => {
      const episodeId = String(id);
      try {
        // Without a database the look-up is skipped and navigation goes ahead with the empty
        // value.
        const podcast = database && (await getPodcastForEpisode(database, episodeId));
        NavigationService.navigateToPodcast(podcast, { episodeId, sourceContext, startPlaying: true });
      } catch (error) {
        const context = { episodeId, sourceContext, location: 'UserActivityListKeepListening.onPress' };
        ErrorTracker.logError(toError(error), { context });
      }
    },
    [database, sourceContext],
  );
  // An empty label turns the swipe off in the card below.
  const remove = t('common.remove');
  const renderCard = useCallback(
    (episode: PodcastEpisode, index: number) => (
      <ContentListThumbItemPodcast
        item={episode}
        index={index}
        listName={listName}
        onPress={open}
        swipeable={remove !== ''}
        swipeLabel={remove}
        onSwipeAction={forget}
      />
    ),
    [open, remove, listName],
  );
  // A first read needs ids, no rows yet and no error: without ids the list is empty at once, and a
  // failed read does not look like loading for ever. The title counts the rows shown, so three ids
  // with two records found give 2.
  return (
    <BegunList
      name="keep-listening"
      rows={shown}
      isFirstRead={ids.length > 0 && !rows && !error}
      title={t('myLibrary.keepListening.headerCount', { count: shown.length })}
      renderCard={renderCard}
      refresh={refresh}
      onPressEmptyButton={openPodcasts}
      testID="MyLibrary_KeepListening"
    />
  );
}
