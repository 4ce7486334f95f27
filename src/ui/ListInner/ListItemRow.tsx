/*
 * Draws one row of a settings list: icon and label at the start, then switch, note, check mark and
 * chevron at the end. The entry decides which of these appear, while the other props bring the
 * handlers, the checked state and the highlight. Leftover props and the entry's own fields merge
 * into one container object, which goes to a Touchable if the row can be pressed, and to a plain
 * View if it is disabled or there for its switch alone.
 */
import { memo, type ReactNode } from 'react';
import { type AccessibilityRole, StyleSheet, View } from 'react-native';
import { accessibleState } from '../accessibleState';
import { colors } from '../colors';
import { LIST_ITEM_HEIGHT } from '../metrics';
import { Touchable } from '../Touchable';
import { Typography, type TypographyProps } from '../Typography';
import { type AppTheme, useRouteAppTheme } from '../theme';
import { useIsCramped } from '../useIsCramped';
import { ListItemArrow, ListItemCheck, ListItemIcon, ListItemNote, ListItemToggle } from './ListItemSlots';
import { type ListItemData, splitHighlight } from './listItem';

export interface ListItemRowProps<T extends ListItemData = ListItemData> {
  readonly item: T;
  readonly index: number;
  readonly testID?: string;
  readonly labelProps?: TypographyProps;
  /** Emphasised where the label holds it. */
  readonly highlight?: string;
  readonly selectionMode?: 'single' | 'multiple';
  readonly onPress?: (item: T) => void;
  readonly onValueChange?: (item: T, value: boolean) => void;
  /** Space at both sides in place of the usual. */
  readonly insetHorizontal?: number;
  readonly isCheck?: boolean;
  readonly isChecked?: boolean;
  /** Colours the icon. */
  readonly appTheme?: AppTheme | '';
}

const LARGEST_LABEL = 1.8; // a row has no room for the longest words at twice their size

/** The fields that belong to the list or would mean something else on a view. */
function passedOn({ key, id, value, testID, ...rest }: ListItemData): object {
  return rest;
}

function ListItemRowBase<T extends ListItemData>({
  item,
  index,
  testID,
  labelProps,
  highlight,
  selectionMode = 'single',
  onPress,
  onValueChange,
  insetHorizontal,
  isCheck = false,
  isChecked = false,
  appTheme,
  ...shared
}: ListItemRowProps<T>) {
  const theme = useRouteAppTheme();
  const isLight = theme === 'light';
  // Beside each other, label and note would break their words.
  const isNoteBelow = useIsCramped() && Boolean(item.note);
  // A missing isEnabled counts as enabled, so an entry has to say false to be greyed out and lose
  // its press.
  const { isToggle = false, isEnabled = true, value } = item;
  const lineColor = isLight ? colors.white3 : colors.black3;
  // Empty strings are passed over like missing ones: { title: '', label: 'Sound' } shows Sound.
  // With no text at all the value itself is drawn, so there it has to be something React can
  // render.
  const shownText = item.title || item.label || item.text || (value as ReactNode);

  const role: AccessibilityRole = selectionMode === 'multiple' ? 'checkbox' : 'radio';
  // Later spreads win: the entry's fields go over the shared props, and the test ID and
  // accessibility settings go over both. A row with isToggle is not accessible itself, because an
  // accessible parent would hide the switch inside it from a screen reader.
  const container = {
    ...shared,
    ...passedOn(item),
    testID,
    accessible: !isToggle,
    ...(isCheck && {
      accessibilityRole: role,
      ...accessibleState(role, { selected: isChecked, disabled: !isEnabled }),
    }),
  };
  // In the label, labelProps come first, so they cannot change the type, weight, colour or style
  // that the row sets after them.
  const content = (
    <View
      style={[
        styles.content,
        isNoteBelow && styles.stacked,
        insetHorizontal !== undefined && { paddingHorizontal: insetHorizontal },
      ]}
    >
      <View style={styles.main}>
        <ListItemIcon item={item} appTheme={appTheme} />
        <Typography
          {...labelProps}
          type="subHeader2"
          weight="semibold"
          appTheme={theme}
          color={isEnabled ? undefined : colors.gray2}
          maxFontSizeMultiplier={LARGEST_LABEL}
          style={styles.label}
        >
          <Label item={item} highlight={highlight}>
            {shownText}
          </Label>
        </Typography>
      </View>
      <View style={[styles.end, isNoteBelow && styles.below]}>
        <ListItemToggle
          item={item}
          isToggle={isToggle}
          accessibilityLabel={typeof shownText === 'string' ? shownText : undefined}
          value={value}
          onValueChange={(next) => onValueChange?.(item, next)}
        />
        <ListItemNote item={item} />
        {isCheck && isChecked && <ListItemCheck />}
        <ListItemArrow item={item} />
      </View>
    </View>
  );

  // The first row never opens a section, and listItemDouble cancels the flag too: an entry at
  // index 3 with both flags gets a top line but no gap of 59.
  const isSection = index !== 0 && !item.listItemDouble && item.listItemNewSection;
  // Each row has a bottom line that also parts it from the next one. A line on top is added where
  // none lies directly above, in the first row and after a section's gap, and for a double entry.
  const hasTopLine = index === 0 || item.listItemDouble || isSection;
  return (
    <View
      style={[styles.row, { borderColor: lineColor }, hasTopLine && styles.topLine, isSection && styles.newSection]}
    >
      {isEnabled && !isToggle ? (
        <Touchable {...container} underlayColor={lineColor} onPress={() => onPress?.(item)}>
          {content}
        </Touchable>
      ) : (
        <View {...container}>{content}</View>
      )}
    </View>
  );
}

/**
 * memo drops the type parameter of a generic component. The cast brings it back, so onPress still
 * receives the caller's own entry type.
 */
export const ListItemRow = memo(ListItemRowBase) as typeof ListItemRowBase;

interface LabelProps {
  readonly item: ListItemData;
  readonly highlight?: string;
  readonly children?: ReactNode;
}

function Label({ item, highlight, children }: LabelProps) {
  // A title is shown in preference to the label, so splitting the label would then replace the
  // text on screen. Without a match there are no parts either, and the children are drawn
  // unchanged.
  const parts = !item.title && item.label && highlight ? splitHighlight(item.label, highlight) : undefined;
  if (!parts) return children;
  // 'Dark theme' searched for 'THEME' gives 'Dark ', 'theme' and '', so the label keeps its own
  // case.
  const [before, match, after] = parts;
  return (
    <>
      {before}
      <Typography type="body1" maxFontSizeMultiplier={LARGEST_LABEL}>
        {match}
      </Typography>
      {after}
    </>
  );
}

/**
 * minHeight instead of height lets a row grow with large letters. The end part is held to 60% of
 * the width so that the label keeps some room; stacked below it, the limit is lifted.
 */
const styles = StyleSheet.create({
  row: { width: '100%', borderBottomWidth: 1 },
  topLine: { borderTopWidth: 1 },
  newSection: { marginTop: 59 },
  content: {
    minHeight: LIST_ITEM_HEIGHT,
    paddingHorizontal: 12,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
  },
  stacked: { flexDirection: 'column', alignItems: 'stretch', paddingBottom: 12 },
  below: { alignSelf: 'flex-end', maxWidth: '100%' },
  main: { flexDirection: 'row', alignItems: 'center', flexGrow: 1, flexShrink: 1 },
  end: { flexDirection: 'row', alignItems: 'center', maxWidth: '60%' },
  label: { flex: 1, minWidth: 0, marginEnd: 8, marginVertical: 15 }, // else a long word lies over the note
});
