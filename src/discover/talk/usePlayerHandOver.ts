import { useIsFocused, useNavigation } from '@react-navigation/native';
import { useEffect, useRef } from 'react';
import { PLAYER_MODE } from '@/player/playerMode';
import { pick, useVideoSession } from '@/player/videoPlayerContext';
import { shouldCollapseToMiniOnVideoChange, shouldRestoreInlineOnEntry } from './handOver';

interface TalkPage {
  /** The talk that the page stands for, from the moment at which it turns to it. */
  readonly talkId: string;
  readonly isYoutube: boolean;
}

/** Takes the player into the page of the talk that plays, and sends it into its bar when the page goes. */
export function usePlayerHandOver({ talkId, isYoutube }: TalkPage): void {
  const navigation = useNavigation();
  const isFocused = useIsFocused();
  const { playerMode, setPlayerMode, setMinimizedByUser, isMinimizedByUser } = useVideoSession(
    pick('playerMode', 'setPlayerMode', 'setMinimizedByUser', 'isMinimizedByUser'),
  );
  const playingVideoId = useVideoSession(({ videoData }) => videoData?.videoId);
  const isPlayerActive = useVideoSession(({ source }) => Boolean(source));
  const isShowingPlayingTalk = talkId === String(playingVideoId);
  const isLeaving = useRef(false);
  const latest = useRef({ isYoutube, playerMode });
  useEffect(() => {
    latest.current = { isYoutube, playerMode };
  });

  useEffect(
    () =>
      navigation.addListener('beforeRemove', () => {
        isLeaving.current = true;
        setPlayerMode(PLAYER_MODE.MINI);
      }),
    [navigation, setPlayerMode],
  );

  useEffect(
    () =>
      navigation.addListener('focus', () => {
        isLeaving.current = false;
        // This player has no place in the bar.
        if (latest.current.isYoutube && latest.current.playerMode === PLAYER_MODE.MINI) {
          setPlayerMode(PLAYER_MODE.NORMAL);
        }
      }),
    [navigation, setPlayerMode],
  );

  // biome-ignore lint/correctness/useExhaustiveDependencies: each new talk of the page is a new wish to see it there.
  useEffect(() => setMinimizedByUser(false), [talkId, setMinimizedByUser]);

  const previousTalkId = useRef(talkId);
  useEffect(() => {
    const change = { prevVideoId: previousTalkId.current, videoId: talkId, isPlayerActive, playerMode, playingVideoId };
    previousTalkId.current = talkId;
    if (shouldCollapseToMiniOnVideoChange(change)) setPlayerMode(PLAYER_MODE.MINI);
  }, [talkId, isPlayerActive, playerMode, playingVideoId, setPlayerMode]);

  useEffect(() => {
    if (!isFocused || isLeaving.current || !isPlayerActive) return undefined;
    const minimizedByUser = isMinimizedByUser();
    if (!shouldRestoreInlineOnEntry({ playerMode, isShowingPlayingTalk, minimizedByUser })) return undefined;
    // A page that comes together with the tabs, as after signing in, is known to the navigation only a moment later.
    const timer = setTimeout(() => setPlayerMode(PLAYER_MODE.NORMAL));
    return () => clearTimeout(timer);
  }, [isFocused, isPlayerActive, playerMode, isShowingPlayingTalk, isMinimizedByUser, setPlayerMode]);
}
