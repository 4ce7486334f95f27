/*
 * Shows the watched talks as one plain list under a count, with pull to refresh. The ids come from
 * the user store; useBackfill gets them and reports which are absent, and those are left out.
 * Refresh and backfill depend on each other: a pull raises the nonce that the backfill receives,
 * and the backfill's busy state keeps the pull's indicator going.
 */
import { useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useUserStore } from '@/account/stores/user';
import { NavigationService } from '@/core/navigation/NavigationService';
import type { VideoRecord } from '@/data/queries/videos';
import { useTranslate } from '@/i18n/LocaleProvider';
import { scrolling } from '@/platform/scrolling';
import { VideoList } from '@/talks/cards/VideoList';
import { useBackfill } from '@/talks/useBackfill';
import { ScreenTemplate } from '@/ui/ScreenTemplate';
import { Typography } from '@/ui/Typography';
import { Hr } from '../kit/Hr';
import { LIBRARY_TAB_HEADER_TITLE_TYPE, libraryTabHeaderStyles } from '../kit/headerStyles';
import { useLibraryRefresh } from '../kit/useLibraryRefresh';

/**
 * Made once, outside the component, like the two constants below: the list gets the same function,
 * props and separator type at each drawing. A separator defined inside would be a new component
 * type each time and be mounted anew.
 */
const open = ({ id }: VideoRecord) => NavigationService.navigateToVideo(id, { sourceContext: 'Library' });
const ON_ITS_WAY = { isOnItsWay: true };
const Separator = () => <Hr style={styles.line} />;

/** The talks that were watched, the last one first. */
export function HistoryList() {
  const t = useTranslate();
  const historyList = useUserStore((user) => user.historyList);
  // Text, because absentIds is compared with these ids by strict equality. The memo gives
  // useBackfill a new array only when the store's list changes.
  const ids = useMemo(() => historyList.map(String), [historyList]);
  // Held here because useLibraryRefresh reads it while useBackfill, called after it, sets it. Work
  // that no pull began leaves the indicator hidden.
  const [isBusy, setBusy] = useState(false);
  const { refreshing, onRefresh, refreshNonce } = useLibraryRefresh({ mode: 'server', isBusy });
  const { absentIds } = useBackfill(ids, {
    fetchTag: 'LearningHub.historyList',
    failureTag: 'LearningHub.HistoryList.backfill',
    refreshNonce,
    setBusy,
  });
  // The title counts all ids, the absent ones too: with 12 watched and 2 absent it says 12 above
  // 10 cards.
  const shown = useMemo(() => ids.filter((id) => !absentIds.includes(id)), [ids, absentIds]);

  return (
    <ScreenTemplate>
      <View style={libraryTabHeaderStyles.container} testID="LearningHub_HistoryHeader">
        <Typography
          type={LIBRARY_TAB_HEADER_TITLE_TYPE}
          style={libraryTabHeaderStyles.title}
          testID="LearningHub_HistoryHeaderCount"
        >
          {t('library.history.talksWatched', { count: ids.length })}
        </Typography>
      </View>
      <Hr style={styles.line} />
      <View style={styles.list}>
        <VideoList
          ref={scrolling.wantSidewaysDrags}
          data={shown}
          renderingItemProps={ON_ITS_WAY}
          onPress={open}
          separators
          leadingSeparator={false}
          SeparatorComponent={Separator}
          onPullToRefresh={onRefresh}
          refreshing={refreshing}
          emptyMessage={t('library.history.emptyTitle')}
          testID="LearningHub_HistoryList"
        />
      </View>
    </ScreenTemplate>
  );
}

const styles = StyleSheet.create({ line: { marginVertical: 10 }, list: { flex: 1, marginTop: 12 } });
