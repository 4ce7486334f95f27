/*
 * Checks the shared rules of appearance as plain functions and values, without drawing anything:
 * type scale, style selection, theme, window class, orientation, text and button looks, and places
 * on the screen. Where a rule has an order of precedence, the cases set two inputs against each
 * other to show which one wins.
 */
import type { ViewStyle } from 'react-native';
import { describe, expect, it } from 'vitest';
import { chooseLook } from './buttonLooks';
import { colors } from './colors';
import { fontStyles } from './fontStyles';
import { APP_HEIGHT, select } from './metrics';
import { useOrientationStore } from './orientationStore';
import { keptEdges } from './SafeAreaView';
import { globalStyles } from './styles';
import { placeCard } from './Tooltip';
import { resolveTextStyle } from './Typography';
import { getTabletMetrics, isTabletWindow } from './tablet';
import { resolveTheme } from './theme';

describe('tokens', () => {
  it('spaces letters by percentages rounded away from zero', () => {
    const { display1, caption, label1, h1 } = fontStyles.styles;
    expect([display1, caption, label1].map((style) => style.letterSpacing)).toEqual([-2.75, -0.042, 0.14]);
    expect(h1).not.toHaveProperty('lineHeight');
    expect(globalStyles.weightBold).toMatchObject({ fontWeight: '700' });
  });

  it('selects the tablet style, else that of the phone height', () => {
    // The results below rest on this height: the entry for 812 applies, the one for 896 does not.
    expect(APP_HEIGHT).toBe(844);
    const entries = { android: { padding: 1 }, height812: { margin: 2 }, height896: { margin: 3 }, tablet: { top: 4 } };
    // The platform's padding of 1 replaces the default 0, and flex stays as nothing overrides it.
    // In the tablet case `top` comes in and the height's margin drops out.
    expect(select<ViewStyle>(entries, { padding: 0, flex: 1 }, false)).toEqual({ flex: 1, padding: 1, margin: 2 });
    expect(select<ViewStyle>(entries, { padding: 0, flex: 1 }, true)).toEqual({ flex: 1, padding: 1, top: 4 });
    expect(select<ViewStyle>({ height896: { margin: 3 } }, {}, false)).toEqual({});
  });
});

describe('theme', () => {
  // Without an argument the route exists but has no parameters, which differs from no route at
  // all: that one is always dark.
  const route = (params?: object) => ({ key: 'a', name: 'Screen', params }) as Parameters<typeof resolveTheme>[0];
  // Each row holds the route, the user's setting and the theme expected. A force of null counts as
  // none, so the setting applies again.
  it.each([
    ['beside the navigators', undefined, 'light', 'dark'],
    ['by the setting', route(), 'light', 'light'],
    ['forced by the route', route({ forceTheme: 'dark' }), 'light', 'dark'],
    ['after the force was cleared', route({ forceTheme: null }), 'light', 'light'],
    ['without a setting', route(), undefined, 'dark'],
  ] as const)('%s', (_name, given, setting, expected) => expect(resolveTheme(given, setting)).toBe(expected));

  it('takes the shorter side of the window for a tablet', () => {
    // The other side is 1,000, so the width decides here, and 600 itself already counts.
    expect([599, 600].map((width) => isTabletWindow({ width, height: 1_000 }))).toEqual([false, true]);
    expect(isTabletWindow({ width: 1_000, height: 599 })).toBe(false);
    // The bar's 53 is the player's 50 plus 3 for the progress line.
    expect(getTabletMetrics(true)).toMatchObject({ tabHeight: 50, miniPlayerBarHeight: 53 });
  });

  it('tells both sides of landscape from portrait', () => {
    // The setter stays valid after a change, but the values do not: each change makes a new state
    // object, so the state is read afresh below.
    const { setOrientation } = useOrientationStore.getState();
    setOrientation('LANDSCAPE-LEFT');
    expect(useOrientationStore.getState()).toMatchObject({ current: 'LANDSCAPE', specific: 'LANDSCAPE-LEFT' });
    setOrientation('PORTRAIT-UPSIDEDOWN');
    expect(useOrientationStore.getState().current).toBe('PORTRAIT');
  });
});

/** As the guidelines for readable texts reckon it. */
function contrast(...pair: readonly [string, string]): number {
  // Sorted by luminance at the end, so the order of the two colours does not matter.
  const [dark = 0, light = 0] = pair
    .map((color) => {
      // Reads the three pairs of digits of a colour written as "#RRGGBB"; a named or shortened
      // colour would give NaN.
      const [r = 0, g = 0, b = 0] = [1, 3, 5]
        .map((at) => Number.parseInt(color.slice(at, at + 2), 16) / 255)
        .map((part) => (part <= 0.04 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4));
      // The weights add up to 1, so black gives 0 and white 1.
      return 0.2126 * r + 0.7152 * g + 0.0722 * b;
    })
    .sort((a, b) => a - b);
  // Ranges from 1 for equal colours to 1.05 / 0.05 = 21 for black on white.
  return (light + 0.05) / (dark + 0.05);
}

describe('text style', () => {
  it('replaces the colour of the type by that of the theme, unless one is given', () => {
    expect(resolveTextStyle({ type: 'body4' }, 'dark', false)).toMatchObject({ color: '#FFFFFF', fontSize: 14 });
    expect(resolveTextStyle({ type: 'body4', color: 'red' }, 'dark', false).color).toBe('red');
    expect(resolveTextStyle({ type: 'caption' }, 'light', false)).toMatchObject({ color: '#111111', fontSize: 12 });
    expect(resolveTextStyle({ type: 'body1', weight: 'semibold' }, 'light', false).fontWeight).toBe('600');
  });

  it.each([
    ['dark', colors.brand.secondary],
    ['light', colors.gray[100]],
  ] as const)('quiet text can be read on the cards of the %s theme', (theme, background) => {
    // No type and no colour are given, so the quiet colour of the theme itself is measured.
    const { color } = resolveTextStyle({ quiet: true }, theme, false);
    expect(contrast(String(color), background)).toBeGreaterThan(4.5);
  });

  // Extra space would tear apart joined scripts such as Arabic, so even an explicit spacing of 5
  // gives way to 0.
  it('never spaces the letters of a right-to-left layout', () => {
    const style = resolveTextStyle({ type: 'display1', style: { letterSpacing: 5 } }, 'dark', true);
    expect(style).toMatchObject({ letterSpacing: 0, writingDirection: 'rtl' });
  });
});

describe('button look', () => {
  // Each row holds the flags, the look on a dark screen and the look on a light one. `white`
  // counts only together with `block`; `ghost` turns blue on light screens; `link` beats `ghost`
  // there but yields to `ghostWhite`.
  it.each([
    [{}, 'red', 'red'],
    [{ block: true }, 'redBlock', 'redBlock'],
    [{ white: true }, 'red', 'red'],
    [{ white: true, block: true }, 'whiteBlock', 'whiteBlock'],
    [{ ghost: true }, 'ghost', 'blue'],
    [{ ghost: true, block: true }, 'ghost', 'blueBlock'],
    [{ ghostOnly: true }, 'ghost', 'ghost'],
    [{ link: true, ghost: true }, 'ghost', 'link'],
    [{ link: true, ghostWhite: true }, 'ghostWhite', 'ghostWhite'],
  ] as const)('%j on a dark and on a light screen', (flags, dark, light) => {
    // The second argument says whether the screen is light.
    expect([chooseLook(flags, false), chooseLook(flags, true)]).toEqual([dark, light]);
  });
});

describe('places on the screen', () => {
  it('keeps an edge of the safe area unless it or its axis says never', () => {
    expect(keptEdges({})).toEqual(['top', 'bottom', 'left', 'right']);
    // A "never" for the axis outweighs an "always" for one of its edges.
    expect(keptEdges({ vertical: 'never', top: 'always' })).toEqual(['left', 'right']);
    // The second argument only fills gaps: its "never" for the top loses to the first one's
    // "always", while its horizontal "never" applies because the first says nothing about it.
    expect(keptEdges({ top: 'always' }, { top: 'never', horizontal: 'never' })).toEqual(['top', 'bottom']);
  });

  it('keeps the whole tooltip on the screen', () => {
    // For a card 250 wide in a window of 390, 98 leads to 68; 10 is held at the margin of 8, and
    // 360 at 390 - 250 - 8 = 132.
    expect([98, 10, 360].map((x) => placeCard(x, 250, 390))).toEqual([68, 8, 132]);
  });
});
