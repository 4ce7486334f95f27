import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { colors } from '@/ui/colors';
import { GUTTER_HORIZONTAL_SMALL } from '@/ui/metrics';
import { SafeAreaView } from '@/ui/SafeAreaView';
import { Sheet, SheetHeader } from '@/ui/Sheet';
import { useTabletMetrics } from '@/ui/tablet';
import { useDarkPageBelow } from './useDarkPageBelow';
import { useDismissal } from './useDismissal';

interface Props {
  readonly isOpen: boolean;
  readonly title: string;
  /** Comes in from the right edge, for a picture that fills a device held sideways. */
  readonly isSideways?: boolean;
  readonly onPressDone: () => void;
  /** Closes the sheet without a choice: at the back button, and when the player goes. Without it only "Done" closes. */
  readonly onDismiss?: () => void;
  readonly headerTestID?: string;
  readonly doneTestID?: string;
  /** Mounted anew at each opening, until the sheet has slid away. */
  readonly children: ReactNode;
}

/** A dark sheet over the whole window, with a title, "Done" and a list to choose from. Both players use it. */
export function PlayerSheet({
  isOpen,
  title,
  isSideways = false,
  onPressDone,
  onDismiss,
  headerTestID,
  doneTestID,
  children,
}: Props) {
  useDismissal(isOpen, onDismiss);
  useDarkPageBelow(isOpen);
  const { navbarHeight } = useTabletMetrics();
  return (
    <Sheet isOpen={isOpen} title={title} isSideways={isSideways} slideMs={200} style={styles.inFront}>
      <SafeAreaView style={styles.page}>
        <SheetHeader
          title={title}
          titleLook={{ weight: 'semibold', color: colors.white1 }}
          done="Done"
          doneLook={{ color: colors.white1 }}
          onPressDone={onPressDone}
          gutter={GUTTER_HORIZONTAL_SMALL}
          style={[styles.header, { height: navbarHeight }, !isSideways && styles.round]}
          testID={headerTestID}
          doneTestID={doneTestID}
        />
        {children}
      </SafeAreaView>
    </Sheet>
  );
}

const styles = StyleSheet.create({
  inFront: { zIndex: 9999 },
  page: { flex: 1, backgroundColor: colors.black1 },
  header: { backgroundColor: colors.black1 },
  round: { borderTopLeftRadius: 12, borderTopRightRadius: 12 },
});
