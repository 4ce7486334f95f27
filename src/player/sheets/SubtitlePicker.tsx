/*
 * Lists the talk's subtitles and applies a press at once, so "Done" and dismissal both merely
 * close the sheet. A press goes through `choose`: it logs a real change, moves the check mark
 * through `pending`, and tells the session afterwards. The session's answer flows back into
 * `pending`, which also follows changes made elsewhere. `PlaybackProgressRef` supplies the
 * position for the log.
 */
import { memo, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { ListInner, type ListItemData } from '@/ui/ListInner/ListInner';
import { describeVideo, logPlayerEvent, type PlaybackProgress } from '../playerEvents';
import { getAvailableNormalizedMap, resolveAvailableSubtitleCode } from '../subtitles/subtitleChoice';
import type { SubtitleEntry } from '../subtitles/subtitleEntry';
import { useVideoPickerStore } from '../videoPickerStore';
import { useVideoPlayerUI } from '../videoPlayerContext';
import { PlaybackProgressRef } from './PlaybackProgressRef';
import { PlayerSheet } from './PlayerSheet';
import { resolveSubtitleLabel } from './subtitleLabel';
import { useLiesSideways } from './useLiesSideways';

const FIRST_COUNTED_MS = 1_000; // what is chosen before the talk has begun tells nothing of how it is watched

/**
 * An entry brings its own label; a bare code is named by its language, so "fr_CA" reads "French
 * (Canada)". The code itself stays the row's value, and `choose` passes it on unchanged.
 */
const rowOf = (entry: SubtitleEntry | string): ListItemData => {
  const { code, label } = typeof entry === 'string' ? { code: entry, label: resolveSubtitleLabel(entry) } : entry;
  return { label, value: code, testID: `Player_SubtitleOption_${code}` };
};

/** The sheet that chooses a talk's subtitles. They change at once; the user's setting stays as it is. */
export const SubtitlePicker = memo(function SubtitlePicker() {
  const isOpen = useVideoPickerStore((state) => state.showSubtitlePicker);
  const setOpen = useVideoPickerStore((state) => state.setShowSubtitlePicker);
  const session = useVideoPlayerUI();
  const { selectedSubtitle, setSelectedSubtitle, availableSubtitles } = session;
  const [pending, setPending] = useState(selectedSubtitle);
  const progressRef = useRef<PlaybackProgress>({ positionMs: 0 });
  // Without this the check mark would stay on the old row when the session changes the subtitles
  // by itself.
  useLayoutEffect(() => setPending(selectedSubtitle), [selectedSubtitle]);
  const rows = useMemo(() => availableSubtitles.map(rowOf), [availableSubtitles]);
  // The session may hold the code as the stream spells it.
  const listed = getAvailableNormalizedMap(rows.map(({ value }) => String(value)));
  const close = () => setOpen(false);

  const choose = ({ value }: ListItemData) => {
    const code = String(value);
    // Both sides are compared in the list's spelling, or the same language spelled in another way
    // would be logged as a change.
    const isNew = code !== resolveAvailableSubtitleCode(listed, selectedSubtitle);
    // The limit itself doesn't count: at 1,000 ms nothing is logged, at 1,001 ms the choice is.
    // The subtitles change in either case.
    if (isNew && progressRef.current.positionMs > FIRST_COUNTED_MS) {
      const event = { ...describeVideo(session, progressRef.current), subtitle_language: code };
      logPlayerEvent('logPlayerSetSubtitleLanguage', event);
    }
    // Set apart from the session's value, which follows only after the next frame; closing the
    // sheet meanwhile doesn't cancel that.
    setPending(code);
    // The check mark is drawn first: the player has more to do.
    requestAnimationFrame(() => setTimeout(() => setSelectedSubtitle(code), 0));
  };

  return (
    <>
      <PlaybackProgressRef progressRef={progressRef} />
      <PlayerSheet
        isOpen={isOpen}
        title="Subtitles"
        isSideways={useLiesSideways()}
        onPressDone={close}
        onDismiss={close}
        headerTestID="SubtitlePicker_Header"
        doneTestID="Player_SubtitlePickerDone"
      >
        <ListInner
          isCheck
          data={rows}
          value={resolveAvailableSubtitleCode(listed, pending)}
          onPress={choose}
          listTestID="Player_SubtitleOptions"
        />
      </PlayerSheet>
    </>
  );
});
SubtitlePicker.displayName = 'SubtitlePicker';
