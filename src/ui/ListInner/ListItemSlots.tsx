/** What a row shows beside its label, each as its entry asks: the icon before it, the others after it in this order. */
import { Image, StyleSheet, View } from 'react-native';
import check from '@/assets/icons/check.png';
import chevronRight from '@/assets/icons/chevronRight.png';
import { layoutDirection } from '@/platform/layoutDirection';
import { colors } from '../colors';
import { GUTTER_HORIZONTAL, LIST_ITEM_HEIGHT } from '../metrics';
import { Typography } from '../Typography';
import { type AppTheme, useRouteAppTheme } from '../theme';
import type { ListItemData } from './listItem';
import { StyleMergingImage } from './makeStyleMerger';
import { ToggleAnimated, type ToggleAnimatedProps } from './ToggleAnimated';

interface SlotProps {
  readonly item: ListItemData;
}

export function ListItemIcon({ item, appTheme }: SlotProps & { readonly appTheme?: AppTheme | '' }) {
  const { icon, iconComponent: Icon } = item;
  // The route's theme is not asked here: undefined, '' and 'dark' all give gray, and black needs
  // an explicit 'light'.
  const color = appTheme === 'light' ? colors.black1 : colors.gray2;
  // A component wins over a picture if the entry has both. It gets its colour as a property, while
  // the picture is tinted.
  if (Icon) {
    return (
      <View style={styles.icon}>
        <Icon color={color} isListItem />
      </View>
    );
  }
  // A spacer as wide as the gutter takes the icon's place, so that the label does not start at the
  // row's very edge.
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

interface ToggleProps extends SlotProps, Pick<ToggleAnimatedProps, 'accessibilityLabel' | 'value' | 'onValueChange'> {
  /** The row is there for its switch alone. */
  readonly isToggle: boolean;
}

export function ListItemToggle({ item, isToggle, ...toggle }: ToggleProps) {
  // Either flag is enough for a switch; isToggle arrives from the row with its default already
  // applied.
  if (!isToggle && !item.isToggleItem) return null;
  // The switch takes the entry's own test ID, not the one that the list may have supplied to the
  // row. If the entry has none, ToggleAnimated falls back to 'Switch'.
  return (
    <View style={styles.slot}>
      <ToggleAnimated {...toggle} testID={item.testID} />
    </View>
  );
}

export function ListItemNote({ item: { note } }: SlotProps) {
  // An empty string or 0 counts as no note, in step with the row's own test for placing the note
  // below the label.
  if (!note) return null;
  return (
    <Typography type="note" style={[styles.slot, styles.note]}>
      {note}
    </Typography>
  );
}

export function ListItemCheck() {
  const isLight = useRouteAppTheme() === 'light';
  return (
    <Image
      accessible={false}
      resizeMode="contain"
      source={check}
      style={[styles.mark, styles.slot]}
      tintColor={isLight ? colors.black1 : colors.white1}
    />
  );
}

/** Only where there is something to lead to. */
export function ListItemArrow({ item: { showArrow, path, externalPath } }: SlotProps) {
  // Both halves are needed: showArrow without a path draws nothing, and neither does a path
  // without showArrow.
  if (!showArrow || !(path || externalPath)) return null;
  // One picture serves both reading directions: from right to left it is flipped to point the
  // other way.
  return (
    <Image
      accessible={false}
      source={chevronRight}
      style={[styles.mark, styles.slot, layoutDirection.isRtl() && styles.mirrored]}
      tintColor={colors.gray2}
    />
  );
}

const styles = StyleSheet.create({
  icon: {
    width: LIST_ITEM_HEIGHT + 14,
    height: LIST_ITEM_HEIGHT,
    alignItems: 'center',
    justifyContent: 'center',
  },
  noIcon: { width: GUTTER_HORIZONTAL },
  slot: { marginHorizontal: 8 },
  note: { flexShrink: 1 },
  mark: { width: 16, height: 16 },
  mirrored: { transform: [{ scaleX: -1 }] },
});
