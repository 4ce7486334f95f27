/*
 * Wraps LibraryList for things that were started, adding a heading and choosing what stands in an
 * empty list. With rows it shows the title and a line. Without them it shows a spinner as long as
 * isFirstRead holds, and otherwise a message with a button.
 */
import { type ReactNode, useMemo } from 'react';
import { ActivityIndicator, View } from 'react-native';
import { useTranslate } from '@/i18n/LocaleProvider';
import { Typography } from '@/ui/Typography';
import { Hr } from './Hr';
import { LIBRARY_TAB_HEADER_TITLE_TYPE, libraryTabHeaderStyles } from './headerStyles';
import { LibraryList } from './LibraryList';
import { ListEmptyComponent } from './ListEmptyComponent';
import type { LibraryRefresh } from './useLibraryRefresh';

interface Props<T> {
  readonly name: string;
  readonly rows: readonly T[];
  readonly title: string;
  /** Nobody knows yet whether there is anything. */
  readonly isFirstRead: boolean;
  /**
   * Passed straight to LibraryList, so it should keep its identity between drawings.
   */
  readonly renderCard: (row: T, index: number) => ReactNode;
  readonly refresh: LibraryRefresh;
  readonly onPressEmptyButton: (sourceContext: string) => void;
  readonly testID: string;
}

/** What was begun and not finished, talks or episodes. */
export function BegunList<T extends { readonly id: string | number }>({
  name,
  rows,
  title,
  isFirstRead,
  renderCard,
  refresh,
  onPressEmptyButton,
  testID,
}: Props<T>) {
  const t = useTranslate();
  // The index plays no part, so two rows with the same id would share a key; callers have to pass
  // distinct ids.
  const keyOf = useMemo(() => (row: T) => `${name}-${row.id}`, [name]);
  // isFirstRead matters for an empty list alone: rows that are already known show at once, even
  // while others are still being fetched.
  return (
    <LibraryList
      data={rows}
      keyOf={keyOf}
      renderCard={renderCard}
      refresh={refresh}
      testID={testID}
      header={
        rows.length > 0 ? (
          <View style={libraryTabHeaderStyles.container}>
            <Typography type={LIBRARY_TAB_HEADER_TITLE_TYPE} style={libraryTabHeaderStyles.title}>
              {title}
            </Typography>
            <Hr style={HEADER_LINE} />
          </View>
        ) : null
      }
      empty={
        isFirstRead ? (
          <ActivityIndicator style={WAITING} />
        ) : (
          <ListEmptyComponent
            title={t('common.nothingToSee')}
            subTitle={t('common.exploreVyk')}
            onPressEmptyButton={onPressEmptyButton}
          />
        )
      }
    />
  );
}

const HEADER_LINE = { marginBottom: 18 };
const WAITING = { marginTop: 60 };
