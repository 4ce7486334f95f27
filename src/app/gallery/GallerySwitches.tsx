/*
 * Draws the gallery's rows of radio buttons for theme, layout direction, column width and text
 * size. Theme and width belong to the parent and come in with their setters, while direction and
 * text size are read from the platform and written back to it. A generic row turns a record of
 * labels and values into buttons, so a new option needs only a new entry in its record.
 */
import { StyleSheet, View } from 'react-native';
import { layoutDirection } from '@/platform/layoutDirection';
import { screen } from '@/platform/screen';
import { useObservable } from '@/platform/useObservable';
import { RadioButton } from '@/ui/RadioButton';
import { Typography } from '@/ui/Typography';
import type { AppTheme } from '@/ui/theme';
import { Section } from './Section';

interface Props {
  readonly theme: AppTheme;
  readonly onTheme: (theme: AppTheme) => void;
  readonly width: number | undefined;
  readonly onWidth: (width: number | undefined) => void;
}

const THEMES = { dark: 'dark', light: 'light' } as const;
type Direction = 'ltr' | 'rtl';
const DIRECTIONS: Readonly<Record<string, Direction>> = { ltr: 'ltr', rtl: 'rtl' };
/**
 * Keys that look like integers come first in `Object.entries`, in rising order, so the buttons
 * read 320, 390, 820, window. Undefined stands for no fixed width.
 */
const WIDTHS = { window: undefined, 320: 320, 390: 390, 820: 820 };
const TEXT_SIZES = { '100 %': 1, '150 %': 1.5, '200 %': 2 };

/** Only the browser lets a page change the text size; a phone has its own settings for it. */
function setTextSize(scale: number): void {
  // The local name hides the usual `console` within this function. Where the global or its method
  // is absent, the optional calls make the choice do nothing.
  const { __platform: console } = globalThis as { __platform?: { setFontScale?: (scale: number) => void } };
  console?.setFontScale?.(scale);
}

/**
 * The restart waits until the forced direction has resolved, and is not reached if that fails.
 */
async function setDirection(direction: Direction): Promise<void> {
  await layoutDirection.force(direction);
  layoutDirection.restart();
}

export function GallerySwitches({ theme, onTheme, width, onWidth }: Props) {
  const { fontScale } = useObservable(screen);
  return (
    <Section title="Switches">
      <Choice name="Theme" options={THEMES} value={theme} onChange={onTheme} />
      <Choice<Direction>
        name="Direction"
        options={DIRECTIONS}
        value={layoutDirection.isRtl() ? 'rtl' : 'ltr'}
        onChange={(direction) => void setDirection(direction)}
      />
      <Choice name="Width" options={WIDTHS} value={width} onChange={onWidth} />
      <Choice name="Text" options={TEXT_SIZES} value={fontScale} onChange={setTextSize} />
    </Section>
  );
}

interface ChoiceProps<V> {
  readonly name: string;
  readonly options: Readonly<Record<string, V>>;
  readonly value: V;
  readonly onChange: (value: V) => void;
}

/**
 * Options are matched with `===`, so a value outside the record, such as a font scale of 1.3,
 * leaves the whole row unselected.
 */
function Choice<V>({ name, options, value, onChange }: ChoiceProps<V>) {
  return (
    <View style={styles.row}>
      <Typography type="body2" weight="semibold">
        {name}
      </Typography>
      {Object.entries(options).map(([label, option]) => (
        <RadioButton
          key={label}
          label={label}
          isSelected={option === value}
          onChange={() => onChange(option)}
          testID={`${name}_${label}`}
        />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 14 },
});
