import { type ReactNode, type Ref, useEffect, useMemo, useRef, useState } from 'react';
import { StyleSheet, type TextInput, View } from 'react-native';
import type { SearchResultRow } from '@/data/search/parseResponse';
import { inOwnDirection } from '@/i18n/inOwnDirection';
import { useTranslate } from '@/i18n/LocaleProvider';
import { LoadingIndicator } from '@/ui/form/LoadingIndicator';
import { ListInner } from '@/ui/ListInner/ListInner';
import { GUTTER_HORIZONTAL } from '@/ui/metrics';
import { MAX_FONT_SCALE } from '@/ui/Typography';
import { useFontScale } from '@/ui/useFontScale';
import { SearchField } from './SearchField';
import { SearchNoResults } from './SearchNoResults';

interface Props {
  /** What the screen shows while nothing is typed. */
  readonly children?: ReactNode;
  readonly isFinished?: boolean;
  readonly results?: readonly SearchResultRow[];
  /** Of the last search; the field begins with them. */
  readonly keywords?: string;
  /** Called once the typing pauses, and at once for an empty field. */
  readonly onChangeText: (text: string) => void;
  readonly onPressSearchResult: (row: SearchResultRow) => void;
  readonly onSearchReference?: Ref<TextInput>;
}

const TYPING_PAUSE_MS = 500;
const LINES = 2;
const NO_RESULTS: readonly SearchResultRow[] = [];

/** A search field, and below it what was found, or the screen's own content while nothing is typed. */
export function Search({
  children,
  isFinished,
  results = NO_RESULTS,
  keywords = '',
  onChangeText,
  onPressSearchResult,
  onSearchReference,
}: Props) {
  const t = useTranslate();
  const [typed, setTyped] = useState(keywords);
  const tell = useRef(onChangeText);
  tell.current = onChangeText;
  const pause = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(pause.current), []);

  const change = (text: string) => {
    setTyped(text);
    clearTimeout(pause.current);
    if (text) pause.current = setTimeout(() => tell.current(text), TYPING_PAUSE_MS);
    else tell.current('');
  };
  // Large text needs more lines for as many words.
  const numberOfLines = Math.round(LINES * Math.min(useFontScale(), MAX_FONT_SCALE));
  const rowProps = useMemo(
    () => ({
      highlight: typed,
      insetHorizontal: GUTTER_HORIZONTAL,
      labelProps: { numberOfLines, ellipsizeMode: 'tail' } as const,
    }),
    [typed, numberOfLines],
  );
  const rows = useMemo(() => results.map((row) => ({ ...row, label: inOwnDirection(row.label) })), [results]);

  let content = children;
  if (typed && results.length > 0) {
    content = (
      <ListInner
        data={rows}
        itemProps={rowProps}
        onPress={onPressSearchResult}
        keyboardShouldPersistTaps="handled"
        listTestID="SearchResults"
        testID="SearchResult"
      />
    );
  } else if (typed) {
    // What was found for another text says nothing about this one.
    const isSearched = isFinished && keywords === typed;
    content = isSearched ? <SearchNoResults keywords={typed} /> : <LoadingIndicator />;
  }
  return (
    <View style={styles.fill} testID="DiscoverSearch">
      <SearchField
        ref={onSearchReference}
        defaultValue={keywords}
        placeholder={t('search.placeholder')}
        onChangeText={change}
        testID="Discover_SearchInput"
      />
      {content}
    </View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1, paddingTop: 10 } });
