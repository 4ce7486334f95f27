/*
 * Shows a talk's transcript in a bottom sheet that a parent opens and closes through a ref. The
 * sheet's own events drive the state: reaching a snap point makes it open, closing makes it
 * closed. The panel is mounted once the state has left 'new', and closing does not unmount it.
 * While open, the talk's id is published in openTranscript and the back button closes the sheet.
 */
import { type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { StyleSheet } from 'react-native';
import type { VideoRecord } from '@/data/queries/videos';
import { backButton } from '@/platform/backButton';
import { BottomSheet, type BottomSheetHandle } from '@/ui/BottomSheet/BottomSheet';
import { colors } from '@/ui/colors';
import { useRouteAppTheme } from '@/ui/theme';
import { openTranscript } from './openTranscript';
import { TranscriptPanel } from './TranscriptPanel';
import { useSnapPoints } from './useSnapPoints';

export interface TranscriptDrawerHandle {
  expand(): void;
  close(): void;
}

interface Props {
  readonly video: VideoRecord;
  readonly ref?: Ref<TranscriptDrawerHandle>;
}

/** A talk's transcript, in a sheet that leaves the picture free. Nothing is asked for before it is opened. */
export function TranscriptDrawer({ video, ref }: Props) {
  const snapPoints = useSnapPoints();
  const isLight = useRouteAppTheme() === 'light';
  const sheet = useRef<BottomSheetHandle>(null);
  const [state, setState] = useState<'new' | 'open' | 'closed'>('new');
  const isOpen = state === 'open';

  // sheet.current is read at each call, so the handle can be made once; without snap points no
  // sheet is mounted and both calls do nothing.
  useImperativeHandle(ref, () => ({ expand: () => sheet.current?.expand(), close: () => sheet.current?.close() }), []);
  useEffect(() => {
    if (!isOpen) return;
    openTranscript.set(video.id);
    const stopListening = backButton.subscribe(() => {
      sheet.current?.close();
      return true;
    });
    // Runs on closing, on unmounting and on another video.id, where the old id is cleared before
    // the new one is set.
    return () => {
      openTranscript.set(undefined);
      stopListening();
    };
  }, [isOpen, video.id]);

  if (snapPoints.length === 0) return null;
  return (
    <BottomSheet
      ref={sheet}
      snapPoints={snapPoints}
      enableBackdrop={false}
      enableHapticFeedback={false}
      enableContentDrag={false}
      onSnapPointChange={() => setState('open')}
      onClose={() => setState('closed')}
      backgroundColor={isLight ? colors.white1 : colors.black1}
      borderRadius={14}
      handleStyle={styles.handle}
    >
      {state !== 'new' && <TranscriptPanel video={video} isOpen={isOpen} onPressClose={() => sheet.current?.close()} />}
    </BottomSheet>
  );
}

const styles = StyleSheet.create({ handle: { width: 75, backgroundColor: colors.gray1 } });
