import { useIsFocused } from '@react-navigation/native';
import { memo, useEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import type { VideoRecord } from '@/data/queries/videos';
import { plimpFull } from '@/data/services/imagePresets';
import { useTranslate } from '@/i18n/LocaleProvider';
import { Duration } from '@/talks/cards/badges';
import { CacheableImage } from '@/ui/CacheableImage';
import { colors } from '@/ui/colors';
import { fillParent } from '@/ui/fillParent';
import { useScreenDimensions } from '@/ui/navigation/navDimensions';
import { Touchable } from '@/ui/Touchable';
import { PlayerPlayCircular } from './PlayerPlayCircular';
import { pictureSizeIn } from './pictureSize';
import { playOnPress, playTalk } from './playTalk';
import { prepareTalk } from './prepareTalk';
import { SpinnerArc } from './SpinnerArc';
import { VideoWatchedProgress } from './VideoWatchedProgress';
import { useVideoSession } from './videoPlayerContext';

const PREPARE_MS = 300; // the page slides in first, and whoever only passes through it loads nothing
const AUTO_START_MS = 350; // a page that is only passed through starts nothing

interface Props {
  readonly item: VideoRecord;
  /** Wins over the talk's own picture. */
  readonly imageUrl?: string;
  /** As what the session plays this very talk; undefined when it plays another one or nothing. */
  readonly isPlayingAs?: string;
  /** The page asks for the talk to start by itself. */
  readonly startPlaying?: boolean;
}

/** A talk's poster on its page, and the one place where talks are started. */
export const VideoScreenPlayButton = memo(function VideoScreenPlayButton({
  item,
  imageUrl,
  isPlayingAs,
  startPlaying = false,
}: Props) {
  const t = useTranslate();
  // In another tab a page that was opened to play would be heard and not seen.
  const isInFront = useIsFocused();
  const start = useVideoSession((session) => session.start);
  usePreparedTalk(item, isInFront && !isPlayingAs && !item.youtubeIdentifier);
  const size = pictureSizeIn(useScreenDimensions());
  const posterUrl = imageUrl || item.imageUrl || undefined;
  const { hasSeenPlaying } = useAutoStart({
    id: item.id,
    isPlayingAs,
    startPlaying: isInFront && (startPlaying || Boolean(item.youtubeIdentifier)),
    play: () => void playTalk(item, posterUrl, start),
  });

  if (item.youtubeIdentifier && !isPlayingAs && !hasSeenPlaying) {
    return (
      <View style={[styles.box, size, styles.centred, { backgroundColor: colors.black0 }]}>
        <SpinnerArc />
      </View>
    );
  }
  return (
    <View style={[styles.box, size, { backgroundColor: colors.black3 }]}>
      {/* Without a picture the frame stays: the talk is played in it. */}
      {posterUrl && (
        <CacheableImage
          isBackground
          source={{ uri: plimpFull(posterUrl) }}
          onError={() => onImageError(new Error(IMAGE_ERROR))}
          style={fillParent}
          testID="VideoScreenPlayButton_Image"
        />
      )}
      <VideoWatchedProgress id={item.id} />
      <Duration duration={item.duration} />
      {!isPlayingAs && (
        <Touchable
          onPress={() => playOnPress(item, posterUrl, start)}
          accessibilityLabel={t('a11y.player.play')}
          style={[fillParent, styles.centred]}
          testID="VideoScreenPlayButton_Play"
        >
          <PlayerPlayCircular />
        </Touchable>
      )}
    </View>
  );
});

const IMAGE_ERROR = 'PlayButton::onImageError';

export function onImageError(exception: unknown): void {
  ErrorTracker.logError(new Error(IMAGE_ERROR), { context: { exception, method: IMAGE_ERROR } });
}

/** Once for each talk of a page, when the page stands still. */
function usePreparedTalk(talk: VideoRecord, isWanted: boolean): void {
  const latest = useRef({ talk, isWanted });
  useEffect(() => {
    latest.current = { talk, isWanted };
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: another talk is prepared anew.
  useEffect(() => {
    let callOff = () => {};
    const timer = setTimeout(() => {
      if (latest.current.isWanted) callOff = prepareTalk(latest.current.talk);
    }, PREPARE_MS);
    return () => {
      clearTimeout(timer);
      callOff();
    };
  }, [talk.id]);
}

interface AutoStart {
  readonly id: string;
  readonly isPlayingAs: string | undefined;
  readonly startPlaying: boolean;
  play(): void;
}

/** Starts each talk of a page by itself at most once, and none that was seen playing. */
function useAutoStart({ id, isPlayingAs, startPlaying, play }: AutoStart) {
  const startedId = useRef<string>(undefined);
  const playingId = useRef<string>(undefined);
  const latestPlay = useRef(play);
  useEffect(() => {
    latestPlay.current = play;
  });

  useEffect(() => {
    if (!id) return undefined;
    if (isPlayingAs) {
      startedId.current = id;
      playingId.current = id;
      return undefined;
    }
    if (!startPlaying || startedId.current === id) return undefined;
    const timer = setTimeout(() => {
      // Only now: a start that was called off may be planned again.
      startedId.current = id;
      latestPlay.current();
    }, AUTO_START_MS);
    return () => clearTimeout(timer);
  }, [id, isPlayingAs, startPlaying]);

  return { hasSeenPlaying: playingId.current === id };
}

const styles = StyleSheet.create({
  box: { alignSelf: 'center' },
  centred: { alignItems: 'center', justifyContent: 'center' },
});
