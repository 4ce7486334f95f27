import { memo, type ReactNode } from 'react';
import { type AccessibilityRole, Image, StyleSheet, View } from 'react-native';
import check from '@/assets/icons/check.png';
import chevronRight from '@/assets/icons/chevronRight.png';
import { layoutDirection } from '@/platform/layoutDirection';
import { accessibleState } from '../accessibleState';
import { colors } from '../colors';
import { GUTTER_HORIZONTAL, LIST_ITEM_HEIGHT } from '../metrics';
import { Touchable } from '../Touchable';
import { Typography, type TypographyProps } from '../Typography';
import { type AppTheme, useRouteAppTheme } from '../theme';
import { useFontScale } from '../useFontScale';
import { type ListItemData, splitHighlight } from './listItem';
import { StyleMergingImage } from './makeStyleMerger';
import { ToggleAnimated } from './ToggleAnimated';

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

const LARGE_TEXT = 1.5;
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
  const isNoteBelow = useFontScale() >= LARGE_TEXT && Boolean(item.note);
  const { isToggle = false, isEnabled = true, value } = item;
  const lineColor = isLight ? colors.white3 : colors.black3;
  const shownText = item.title || item.label || item.text || (value as ReactNode);

  const role: AccessibilityRole = selectionMode === 'multiple' ? 'checkbox' : 'radio';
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
        {(isToggle || item.isToggleItem) && (
          <View style={styles.slot}>
            <ToggleAnimated
              accessibilityLabel={typeof shownText === 'string' ? shownText : undefined}
              onValueChange={(next) => onValueChange?.(item, next)}
              testID={item.testID}
              value={value}
            />
          </View>
        )}
        {item.note ? (
          <Typography type="note" style={[styles.slot, styles.note]}>
            {item.note}
          </Typography>
        ) : null}
        {isCheck && isChecked && (
          <Image
            accessible={false}
            resizeMode="contain"
            source={check}
            style={[styles.check, styles.slot]}
            tintColor={isLight ? colors.black1 : colors.white1}
          />
        )}
        {item.showArrow && (item.path || item.externalPath) && (
          <Image
            accessible={false}
            source={chevronRight}
            style={[styles.check, styles.slot, layoutDirection.isRtl() && styles.mirrored]}
            tintColor={colors.gray2}
          />
        )}
      </View>
    </View>
  );

  const isSection = index !== 0 && !item.listItemDouble && item.listItemNewSection;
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

export const ListItemRow = memo(ListItemRowBase) as typeof ListItemRowBase;

interface LabelProps {
  readonly item: ListItemData;
  readonly highlight?: string;
  readonly children?: ReactNode;
}

function Label({ item, highlight, children }: LabelProps) {
  const parts = !item.title && item.label && highlight ? splitHighlight(item.label, highlight) : undefined;
  if (!parts) return children;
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

function ListItemIcon({ item, appTheme }: { readonly item: ListItemData; readonly appTheme?: AppTheme | '' }) {
  const { icon, iconComponent: Icon } = item;
  const color = appTheme === 'light' ? colors.black1 : colors.gray2;
  if (Icon) {
    return (
      <View style={styles.icon}>
        <Icon color={color} isListItem />
      </View>
    );
  }
  if (icon === undefined) return <View style={styles.noIcon} />;
  return (
    <StyleMergingImage
      accessible={false}
      resizeMode="contain"
      source={icon}
      styleBase={styles.icon}
      tintColor={color}
    />
  );
}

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
  slot: { marginHorizontal: 8 },
  note: { flexShrink: 1 },
  check: { width: 16, height: 16 },
  mirrored: { transform: [{ scaleX: -1 }] },
  icon: {
    width: LIST_ITEM_HEIGHT + 14,
    height: LIST_ITEM_HEIGHT,
    alignItems: 'center',
    justifyContent: 'center',
  },
  noIcon: { width: GUTTER_HORIZONTAL },
});
