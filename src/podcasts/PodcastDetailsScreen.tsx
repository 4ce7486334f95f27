/*
 * Shows one podcast with its episodes, and carries out the link that the page may have been opened
 * for. The wrappers supply the show and its episodes; the page hands them to a list of rows of
 * fixed length, with the details card as header. A press on a row or a link ends in the audio
 * session, either through startEpisode or by changing the state of the episode already loaded. A
 * link has to wait until the header is measured, since the offset of its row is calculated and not
 * looked up.
 */
import { useIsFocused } from '@react-navigation/native';
import { type ComponentType, useCallback, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { type FlatList, type LayoutChangeEvent, StyleSheet, View } from 'react-native';
import { IMediaPlayerPlaybackState } from '@/core/enums';
import type { PodcastDetailsScreenParams } from '@/core/navigation/routes';
import type { PodcastEpisode, PodcastRecord } from '@/data/queries/podcasts';
import { styleInOwnDirection } from '@/i18n/inOwnDirection';
import { type AudioPlayerUI, useAudioSession, useAudioSessionStore } from '@/player/audioPlayerContext';
import { PLAYER_MODE, type PlayerMode } from '@/player/playerMode';
import { ListSeparator } from '@/talks/cards/ListSeparator';
import { VideoList } from '@/talks/cards/VideoList';
import { useBottomContentPadding } from '@/ui/bottomCover';
import { CacheableImage } from '@/ui/CacheableImage';
import { GUTTER_HORIZONTAL, GUTTER_HORIZONTAL_SMALL, GUTTER_VERTICAL, GUTTER_VERTICAL_SMALL } from '@/ui/metrics';
import { SteadyRoute } from '@/ui/navigation/SteadyRoute';
import { useHeldRows } from '@/ui/navigation/useHeldInSight';
import { Typography } from '@/ui/Typography';
import { useIsTablet } from '@/ui/tablet';
import { useRouteOrNull } from '@/ui/theme';
import { coverSource } from './PodcastCover';
import { PodcastEpisodeListItem, type RowState, useEpisodeRowLength } from './PodcastEpisodeListItem';
import { withPodcastEpisodes, withPodcastFromRoute } from './queries';
import { startEpisode } from './startEpisode';

interface Props {
  readonly podcast: PodcastRecord | null;
  readonly episodes: readonly PodcastEpisode[];
}

/** A show and its episodes; the newest is the first. */
export const PodcastDetailsScreen = withPodcastFromRoute(
  withPodcastEpisodes(({ podcast, episodes }: Props) =>
    podcast ? (
      <SteadyRoute>
        <PodcastPage podcast={podcast} episodes={episodes} />
      </SteadyRoute>
    ) : null,
  ),
);

/**
 * Undefined for an empty playlist or an index outside it, which then equals no episode's id.
 */
const loadedEpisodeId = ({ playlist, currentIndex }: AudioPlayerUI) => playlist[currentIndex]?.id;

const idOf = ({ id }: PodcastEpisode) => id;

function PodcastPage({ podcast, episodes: newest }: Props & { readonly podcast: PodcastRecord }) {
  // Without a route there are no params, and so no link and no source context: the page is then a
  // plain list.
  const params = (useRouteOrNull()?.params ?? {}) as Partial<PodcastDetailsScreenParams>;
  const { sourceContext, episodeId } = params;
  // The episode of a link may come while the page is open.
  const linkedId = newest.some(({ id }) => id === episodeId) ? episodeId : undefined;
  // The last argument changes with the show, and also when the linked episode first turns up among
  // the rows: for show 7 it goes from "7 undefined" to "7 42".
  const episodes = useHeldRows(newest, idOf, `${podcast.id} ${linkedId}`);
  const session = useAudioSessionStore();
  const playingId = useAudioSession(loadedEpisodeId);
  const isPlayingLocal = useAudioSession((state) => state.isPlayingLocal);
  const rowLength = useEpisodeRowLength();
  const bottomCover = useBottomContentPadding();
  const list = useRef<FlatList<PodcastEpisode>>(null);
  // Undefined until the first layout, which is what holds a link back.
  const [headerHeight, setHeaderHeight] = useState<number>();

  // The index counts in the episodes as they are shown here, so the same array has to go along
  // with it.
  const start = (index: number, mode: PlayerMode) =>
    startEpisode(session.getState(), { podcast, episodes, sourceContext }, index, mode);

  // One record as long as nothing in it changes, and one handler: the rows are drawn anew with either.
  const rowState = useMemo<RowState>(
    () => ({
      playingId,
      currentPlaybackState: isPlayingLocal ? IMediaPlayerPlaybackState.PLAYING : IMediaPlayerPlaybackState.PAUSED,
    }),
    [playingId, isPlayingLocal],
  );
  // The loaded episode is paused or resumed in place; another one is started and opens the full
  // player. indexOf compares by identity, so the episode must be an object out of the current
  // rows. The session is read at the moment of the press, not at the last render.
  const press = (episode: PodcastEpisode) => {
    const state = session.getState();
    if (episode.id === loadedEpisodeId(state)) state.setIsPlayingLocal(!state.isPlayingLocal);
    else start(episodes.indexOf(episode), PLAYER_MODE.NORMAL);
  };
  // The rows get a handler that never changes, while press is new with each render. The ref leads
  // from one to the other, and the layout effect refreshes it after each commit, so that a press
  // works with the current episodes and params.
  const latestPress = useRef(press);
  useLayoutEffect(() => {
    latestPress.current = press;
  });
  const handlePress = useCallback((episode: PodcastEpisode) => latestPress.current(episode), []);

  useLinkedEpisode({ params, episodes, isMeasured: headerHeight !== undefined }, (index) => {
    // Works for a row that isn't drawn yet, as all rows are equally long. With a header of 300 and
    // rows of 68, the episode at index 5 is at 300 + 5 × 68 = 640.
    list.current?.scrollToOffset({ offset: (headerHeight ?? 0) + index * rowLength, animated: false });
    if (!params.startPlaying) return;
    const state = session.getState();
    // An episode that is loaded already isn't started a second time: it is put in the bar and set
    // playing. Both ways end in the bar, so that the page stays in view.
    if (episodes[index]?.id !== loadedEpisodeId(state)) {
      start(index, PLAYER_MODE.MINI);
      return;
    }
    state.setPlayerMode(PLAYER_MODE.MINI);
    state.setIsPlayingLocal(true);
  });

  return (
    <VideoList
      ref={list}
      data={episodes}
      renderingComponent={PodcastEpisodeListItem as ComponentType<never>}
      renderingItemProps={rowState as unknown as Readonly<Record<string, unknown>>}
      onPress={handlePress}
      ListHeaderComponent={
        <PodcastDetails podcast={podcast} onLayout={({ nativeEvent }) => setHeaderHeight(nativeEvent.layout.height)} />
      }
      listEmptyComponent={<View />}
      separators
      leadingSeparator={false}
      itemLength={rowLength}
      headerLength={headerHeight}
      contentContainerStyle={{ paddingBottom: bottomCover }}
      testID="Podcasts_DetailsScreen"
    />
  );
}

interface Linked {
  readonly params: Partial<PodcastDetailsScreenParams>;
  readonly episodes: readonly PodcastEpisode[];
  /**
   * True once the header's height is known; before that the offset would come out too small.
   */
  readonly isMeasured: boolean;
}

/** Goes to the episode that the page was opened for: once a link, and as soon as page and episodes are there. */
function useLinkedEpisode({ params, episodes, isMeasured }: Linked, open: (index: number) => void): void {
  const isFocused = useIsFocused();
  const { id, episodeId, startPlaying, episodeRequestId } = params;
  // One string for all that makes up a request, such as [7,"42",true,null]. A new episodeRequestId
  // makes a link to the same episode count as a new one. Without an episodeId there is no link at
  // all.
  const link = episodeId && JSON.stringify([id, episodeId, Boolean(startPlaying), episodeRequestId ?? null]);
  const handled = useRef<string | undefined>(undefined);

  // Runs after every render, without a dependency list, because focus, measurement and episodes
  // may arrive in any order. The comparison with handled is what keeps it from opening the same
  // link again.
  useEffect(() => {
    if (!link || !isFocused || !isMeasured || handled.current === link) return;
    const index = episodes.findIndex((episode) => episode.id === episodeId && episode.podcastId === String(id));
    // The link stays unhandled here, so a later render with more episodes tries again.
    if (index < 0) return;
    // Marked before open, which changes the session and can cause renders that come back to this
    // effect.
    handled.current = link;
    open(index);
  });
}

interface DetailsProps {
  readonly podcast?: PodcastRecord | null;
  onLayout?(event: LayoutChangeEvent): void;
}

/** A wrapped line of an indented text: not a line of its own. */
const WRAPPED_LINE = /\r?\n {2,}/g;

/**
 * onLayout sits on the outermost view, so the measured height includes the separator below the
 * card. The scroll offset counts on that. In the description "one \n  two" becomes "one two",
 * while a break with fewer than two spaces after it stays.
 */
export function PodcastDetails({ podcast, onLayout }: DetailsProps) {
  const isTablet = useIsTablet();
  if (!podcast) return null;
  return (
    <View onLayout={onLayout} testID="PodcastDetailsCard">
      <View style={[styles.card, isTablet && styles.tabletCard]}>
        <View style={styles.top}>
          <CacheableImage source={coverSource(podcast.imageUrl)} resizeMode="cover" style={styles.cover} />
          <Typography
            type="subHeader1"
            numberOfLines={2}
            accessibilityRole="header"
            style={[styles.title, styleInOwnDirection(podcast.title)]}
          >
            {podcast.title}
          </Typography>
        </View>
        <Typography type="body1" style={styleInOwnDirection(podcast.description)}>
          {podcast.description.replace(WRAPPED_LINE, '')}
        </Typography>
      </View>
      <ListSeparator />
    </View>
  );
}

const COVER = 144;

const styles = StyleSheet.create({
  card: { paddingHorizontal: GUTTER_HORIZONTAL, paddingBottom: GUTTER_HORIZONTAL, gap: GUTTER_VERTICAL_SMALL },
  tabletCard: { paddingTop: GUTTER_VERTICAL },
  top: { flexDirection: 'row', alignItems: 'flex-end', gap: GUTTER_HORIZONTAL_SMALL },
  cover: { width: COVER, height: COVER },
  title: { flex: 1 },
});
