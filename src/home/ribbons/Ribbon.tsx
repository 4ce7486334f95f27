import { memo, useCallback, useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import type { RibbonRecord } from '@/data/queries/ribbons';
import type { VideoRecord } from '@/data/queries/videos';
import { applyRibbonSkip } from '@/homeContent/visibleHome';
import { useLocaleVersion } from '@/i18n/LocaleProvider';
import { toAppUpperCase } from '@/i18n/upperCase';
import { BELOW_PICTURE } from '@/talks/cards/ContentListThumbItemDetails';
import { useUsualTextHeight } from '@/talks/cards/usualTextHeight';
import { VideoList, type VideoListProps } from '@/talks/cards/VideoList';
import { useRibbonVideos, useVideosFromUserList } from '@/talks/ribbonQueries';
import { GUTTER_HORIZONTAL, GUTTER_VERTICAL_SMALL, VIDEO_THUMB_LARGE_HEIGHT } from '@/ui/metrics';
import { Typography } from '@/ui/Typography';
import { localizeRibbonTitle } from './localizeRibbonTitle';

/** A ribbon of the catalogue, or one made up for a list of the user's own. */
export type HomeRibbon = Omit<RibbonRecord, 'index'>;

const USER_LIST = 'videos';

/** To be made once and kept: a new record draws its ribbon anew. */
export function userListRibbon(id: string, title: string): HomeRibbon {
  const now = Date.now();
  return { id, title, type: USER_LIST, createdAt: now, updatedAt: now };
}

/** Opens the talk of a card; `source` names the place on home that it was found at. */
export type SelectVideo = (
  video: Pick<VideoRecord, 'id'>,
  index: number,
  source?: string,
  initialSubtitleLanguageId?: string,
) => void;

interface RibbonProps {
  /** In place of the ribbon's own title. */
  readonly title?: string;
  readonly identifier?: string;
  readonly ribbon: HomeRibbon;
  /** Talks or ids of talks; read from the device unless given. */
  readonly contents?: readonly (VideoRecord | string)[];
  /** Talks at the head that are shown elsewhere. */
  readonly skip?: number;
  readonly onPress: (video: VideoRecord, index: number, source: string) => void;
}

/** A titled row of talks that scrolls sideways. Without talks there is nothing, not even the title. */
export const Ribbon = memo(function Ribbon({ title, identifier, ribbon, contents, skip = 0, onPress }: RibbonProps) {
  useLocaleVersion();
  const isUserList = ribbon.type === USER_LIST;
  const { data: fromList } = useVideosFromUserList(!contents && isUserList ? ribbon.id : undefined);
  const { data: fromCatalogue } = useRibbonVideos(contents || isUserList ? undefined : ribbon.id);
  const talks: RibbonProps['contents'] = contents ?? fromList ?? fromCatalogue;
  const shown = useMemo(() => applyRibbonSkip(talks ?? [], skip), [talks, skip]);
  const source = sourceName(identifier ?? title ?? ribbon.title ?? '');
  const open = useCallback((video: VideoRecord, index: number) => onPress(video, index, source), [onPress, source]);
  if (shown.length === 0) return null;

  const heading = title ?? (isUserList ? (ribbon.title ?? '') : localizeRibbonTitle(ribbon));
  // The catalogue's titles are English, whose capitals are not those of every reader's language.
  const isFromCatalogue = title === undefined && heading === ribbon.title;
  return (
    <View
      role="group"
      accessibilityLabel={heading}
      style={ribbonStyles.ribbon}
      testID={identifier ? `Ribbon_${identifier}` : 'Ribbon'}
    >
      <Typography
        type="label1"
        weight="bold"
        accessibilityRole="header"
        accessibilityLabel={heading}
        style={styles.heading}
      >
        {isFromCatalogue ? heading.toUpperCase() : toAppUpperCase(heading)}
      </Typography>
      <RibbonList data={shown} onPress={open} testID={identifier && `RibbonList_${identifier}`} />
    </View>
  );
});

const BELOW_CARD = GUTTER_VERTICAL_SMALL * 1.3; // the margin of a sideways list's cards

/**
 * The cards of a ribbon. It is as high from the start as its usual cards are, so that one with a longer text, which comes
 * in from the side, moves nothing below.
 */
export function RibbonList(
  props: Pick<VideoListProps<Pick<VideoRecord, 'id'> | string>, 'data' | 'onPress' | 'testID' | 'showVocariBadge'>,
) {
  const minHeight = VIDEO_THUMB_LARGE_HEIGHT + BELOW_PICTURE + useUsualTextHeight('small') + BELOW_CARD;
  return <View style={{ minHeight }}>{props.data && <VideoList horizontal {...props} />}</View>;
}

/** Talks opened from a ribbon are counted under its stored title, whatever the reader's language. */
const sourceName = (name: string) => `ribbon-${name.toLowerCase().replace(/\s+/g, '-')}`;

export const ribbonStyles = StyleSheet.create({
  ribbon: { marginBottom: GUTTER_VERTICAL_SMALL },
  heading: { lineHeight: 23 },
});

const styles = StyleSheet.create({
  heading: {
    ...ribbonStyles.heading,
    marginStart: GUTTER_HORIZONTAL,
    marginBottom: GUTTER_VERTICAL_SMALL,
  },
});
