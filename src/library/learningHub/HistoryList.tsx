import { useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useUserStore } from '@/account/stores/user';
import { NavigationService } from '@/core/navigation/NavigationService';
import type { VideoRecord } from '@/data/queries/videos';
import { useTranslate } from '@/i18n/LocaleProvider';
import { VideoList } from '@/talks/cards/VideoList';
import { ScreenTemplate } from '@/ui/ScreenTemplate';
import { Typography } from '@/ui/Typography';
import { Hr } from '../kit/Hr';
import { LIBRARY_TAB_HEADER_TITLE_TYPE, libraryTabHeaderStyles } from '../kit/headerStyles';
import { useBackfill } from '../kit/useBackfill';
import { useLibraryRefresh } from '../kit/useLibraryRefresh';

const open = ({ id }: VideoRecord) => NavigationService.navigateToVideo(id, { sourceContext: 'Library' });
const Separator = () => <Hr style={styles.line} />;

/** The talks that were watched, the last one first. */
export function HistoryList() {
  const t = useTranslate();
  const historyList = useUserStore((user) => user.historyList);
  const ids = useMemo(() => historyList.map(String), [historyList]);
  const [isBusy, setBusy] = useState(false);
  const { refreshing, onRefresh, refreshNonce } = useLibraryRefresh({ mode: 'server', isBusy });
  useBackfill({
    ids,
    refreshNonce,
    setBusy,
    fetchTag: 'LearningHub.historyList',
    failureTag: 'LearningHub.HistoryList.backfill',
  });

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
          data={ids}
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
