/*
 * Draws the speed sheet and keeps the marked speed in `pending` until "Done" is pressed. Then
 * `apply` logs a change and hands the speed to the session; dismissing only closes the sheet.
 * `PlaybackProgressRef` fills `progressRef`, so the log has the current position without redrawing
 * the sheet for each report.
 */
import { memo, useLayoutEffect, useRef, useState } from 'react';
import { ListInner } from '@/ui/ListInner/ListInner';
import { describeVideo, logPlayerEvent, type PlaybackProgress } from '../playerEvents';
import { useVideoPickerStore } from '../videoPickerStore';
import { useVideoPlayerUI } from '../videoPlayerContext';
import { PlaybackProgressRef } from './PlaybackProgressRef';
import { PlayerSheet } from './PlayerSheet';
import { speedChoices } from './speedChoices';
import { useLiesSideways } from './useLiesSideways';

const SPEEDS = speedChoices('Player_SpeedOption_');

/** The sheet that chooses how fast talks play. Nothing changes before "Done". */
export const PlaybackSpeedPicker = memo(function PlaybackSpeedPicker() {
  const isOpen = useVideoPickerStore((state) => state.showPlaybackSpeedPicker);
  const setOpen = useVideoPickerStore((state) => state.setShowPlaybackSpeedPicker);
  const session = useVideoPlayerUI();
  const { playbackSpeed } = session;
  // A number, while the rows carry text: `String` and `Number` must turn each speed into the other
  // and back, as 1.25 and "1.25".
  const [pending, setPending] = useState(playbackSpeed);
  const progressRef = useRef<PlaybackProgress>({ positionMs: 0 });
  // Each opening starts from the speed in force, so a mark left by a dismissed sheet is gone
  // before anything is painted.
  useLayoutEffect(() => {
    if (isOpen) setPending(playbackSpeed);
  }, [isOpen, playbackSpeed]);

  const apply = () => {
    // Pressing "Done" on the unchanged speed logs nothing.
    if (pending !== playbackSpeed) {
      // `playback_rate` stands after the spread, so the new speed wins.
      const event = { ...describeVideo(session, progressRef.current), playback_rate: pending };
      logPlayerEvent('logPlayerSetPlaybackSpeedEvent', event);
    }
    session.setPlaybackSpeed(pending);
    setOpen(false);
  };

  return (
    <>
      <PlaybackProgressRef progressRef={progressRef} />
      <PlayerSheet
        isOpen={isOpen}
        title="Playback speed"
        isSideways={useLiesSideways()}
        onPressDone={apply}
        onDismiss={() => setOpen(false)}
        headerTestID="PlaybackSpeedPicker_Header"
        doneTestID="Player_SpeedPickerDone"
      >
        <ListInner
          isCheck
          data={SPEEDS}
          value={String(pending)}
          onPress={({ value }) => setPending(Number(value))}
          listTestID="Player_SpeedOptions"
        />
      </PlayerSheet>
    </>
  );
});
PlaybackSpeedPicker.displayName = 'PlaybackSpeedPicker';
