/*
 * Draws a notification setting as a card: a small label, a title with its switch beside it, and a
 * description. It holds no state of its own; `value` comes from the parent, and a flip of the
 * switch goes back through `onToggle`.
 */
import { ActivityIndicator, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { toAppUpperCase } from '@/i18n/upperCase';
import { colors } from '@/ui/colors';
import { ToggleAnimated } from '@/ui/ListInner/ToggleAnimated';
import { Typography } from '@/ui/Typography';

interface Props {
  readonly label: string;
  /**
   * Also read out as the name of the switch, so it has to make sense without the label.
   */
  readonly title: string;
  readonly description: string;
  readonly value: boolean;
  /**
   * A spinner takes the place of the switch, so nothing can be toggled meanwhile.
   */
  readonly isLoading?: boolean;
  readonly onToggle: (isOn: boolean) => void;
  readonly backgroundColor?: string;
  /**
   * Applied last, so a background set here wins over `backgroundColor`.
   */
  readonly style?: StyleProp<ViewStyle>;
  /**
   * Reaches the switch alone; the card's own look doesn't change.
   */
  readonly disabled?: boolean;
  readonly toggleTestID: string;
}

/** One kind of notification, with its switch. */
export function NotificationCard({
  label,
  title,
  description,
  value,
  isLoading = false,
  onToggle,
  backgroundColor = colors.brand.secondary,
  style,
  disabled = false,
  toggleTestID,
}: Props) {
  return (
    <View style={[styles.card, { backgroundColor }, style]}>
      <Typography type="body4" weight="semibold" quiet>
        {toAppUpperCase(label)}
      </Typography>
      <View style={styles.row} testID="NotificationCard_ToggleRow">
        <View style={styles.title} testID="NotificationCard_TitleColumn">
          <Typography type="body2" weight="semibold">
            {title}
          </Typography>
        </View>
        <View testID="NotificationCard_ToggleSlot">
          {isLoading ? (
            <ActivityIndicator />
          ) : (
            <ToggleAnimated
              value={value}
              disabled={disabled}
              onValueChange={onToggle}
              accessibilityLabel={title}
              testID={toggleTestID}
            />
          )}
        </View>
      </View>
      <Typography type="body4" quiet>
        {description}
      </Typography>
    </View>
  );
}

/**
 * The title takes all the free width of its row, which keeps the switch at the far edge even when
 * the title wraps.
 */
const styles = StyleSheet.create({
  card: { borderRadius: 12, padding: 16, gap: 8 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  title: { flex: 1 },
});
