/*
 * Puts the pullable page and the pill together and logs the refreshes they lead to. A long enough
 * pull and a press on the pill both end in the page's triggerRefresh, so they share one way
 * through refresh and report. In return the page's activity blocks the pill while a pull or a
 * refresh is going on.
 */
import { type ComponentProps, type ReactNode, useCallback, useRef, useState } from 'react';
import { StyleSheet } from 'react-native';
import { getHomePreparationState } from '@/homeContent/homePreparation';
import type { HomeRefreshResult } from '@/homeContent/resolve';
import { useBottomContentPadding } from '@/ui/bottomCover';
import { useIsCovered } from '@/ui/ModalLayer';
import { logPullToRefreshEvent } from '../HomeSnapshotController';
import type { FrozenHomeData } from '../useFrozenHomeData';
import { type HomePullHandle, HomePullToRefresh } from './HomePullToRefresh';
import { PullToRefreshPill } from './PullToRefreshPill';
import { usePullToRefreshPill } from './usePullToRefreshPill';

interface Props extends Pick<ComponentProps<typeof HomePullToRefresh>, 'scrollRef' | 'onScroll'> {
  readonly home: FrozenHomeData;
  readonly isFocused: boolean;
  /** The reader has not answered the invitation to notifications. */
  readonly isInvitationOpen: boolean;
  readonly statusBarHidden: boolean;
  readonly children: ReactNode;
}

/** Home's page with all that brings newer talks onto it. What it holds changes without drawing the talks anew. */
export function PullablePage({
  home,
  isFocused,
  isInvitationOpen,
  statusBarHidden,
  scrollRef,
  onScroll,
  children,
}: Props) {
  const pull = useRef<HomePullHandle>(null);
  const [isPullActive, setPullActive] = useState(false);
  const isCovered = useIsCovered();
  const pill = usePullToRefreshPill({
    promptReady: home.promptReady && home.newContentAvailable,
    updateId: home.updateId,
    isFocused,
    blocked: isInvitationOpen || isPullActive || isCovered,
    identity: home.identity ?? '',
    locale: home.locale,
  });
  const { refresh, report } = useManualRefresh(home, pill);
  // A press scrolls and refreshes at the same time; the refresh does not wait for the scroll to
  // arrive.
  const refreshAtTop = () => {
    // The new talks come at the top of the page.
    scrollRef?.current?.scrollTo({ y: 0, animated: true });
    pull.current?.triggerRefresh();
  };
  const bottomCover = useBottomContentPadding();
  // The pill is a sibling after the page: it lies above it and does not move with a pull.
  return (
    <>
      <HomePullToRefresh
        ref={pull}
        scrollRef={scrollRef}
        onScroll={onScroll}
        onPullStart={pill.dismissPill}
        onPullActivityChange={setPullActive}
        onRefresh={refresh}
        onRefreshComplete={report}
        showsVerticalScrollIndicator={false}
        showsHorizontalScrollIndicator={false}
        contentContainerStyle={[styles.content, { paddingBottom: bottomCover }]}
        testID="HomeScreen"
      >
        {children}
      </HomePullToRefresh>
      <PullToRefreshPill visible={pill.pillVisible} onPress={refreshAtTop} extendScrimToTop={statusBarHidden} />
    </>
  );
}

/** A refresh that the reader asked for. One that ends after the reader or the language has changed is not counted. */
function useManualRefresh(home: FrozenHomeData, pill: ReturnType<typeof usePullToRefreshPill>) {
  // Links a refresh to its report without a render; undefined when there is nothing to report.
  const begun = useRef<{ identity: string | null; generation: number; occurrence: number | undefined }>(undefined);
  const refresh = () => {
    const { generation } = getHomePreparationState();
    begun.current = { identity: home.identity, generation, occurrence: pill.promptOccurrence };
    // Needed besides onPullStart, since a press on the pill gets here without beginPull.
    pill.dismissPill();
    void pill.recordManualRefresh();
    return home.refreshHome();
  };
  // Reads only the ref and the store, so it can stay the same function for good.
  const report = useCallback(({ contentUpdated }: HomeRefreshResult, loadDurationMs: number) => {
    const { identity, generation } = getHomePreparationState();
    // Also stops a report with nothing begun, as undefined equals neither an id nor null. If the
    // language changes during a refresh, generation goes from 4 to 5, say, and nothing is logged.
    if (begun.current?.identity !== identity || begun.current.generation !== generation) return;
    const { occurrence: promptOccurrence } = begun.current;
    logPullToRefreshEvent({ triggerSource: 'manual', contentUpdated, loadDurationMs, promptOccurrence });
    begun.current = undefined;
  }, []);
  return { refresh, report };
}

const styles = StyleSheet.create({ content: { flexGrow: 1 } });
