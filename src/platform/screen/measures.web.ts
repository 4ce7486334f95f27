import { createSource } from '../observable';
import { page } from '../page';
import { addSwitch, overrideOf } from '../testConsole';
import type { Insets, ScreenMeasures } from './types';

const NONE: Insets = { top: 0, right: 0, bottom: 0, left: 0 };
const BROWSER_TEXT_SIZE = 16;
let forced: Insets | undefined;
let forcedFontScale = Number(overrideOf('fontScale')) || undefined;

/** What the browser keeps free of notches and bars; zero on most screens. */
function readInsets(): Insets {
  if (forced) return forced;
  if (!page?.document.body) return NONE;
  const probe = page.document.createElement('div');
  probe.style.cssText =
    'position:fixed;visibility:hidden;padding:env(safe-area-inset-top) env(safe-area-inset-right) env(safe-area-inset-bottom) env(safe-area-inset-left)';
  page.document.body.append(probe);
  const style = page.getComputedStyle(probe);
  const insets = {
    top: Number.parseFloat(style.paddingTop),
    right: Number.parseFloat(style.paddingRight),
    bottom: Number.parseFloat(style.paddingBottom),
    left: Number.parseFloat(style.paddingLeft),
  };
  probe.remove();
  return insets;
}

/** The text size of the browser's settings, by which it sizes the page's root. */
function readFontScale(): number {
  if (forcedFontScale) return forcedFontScale;
  if (!page) return 1;
  return Number.parseFloat(page.getComputedStyle(page.document.documentElement).fontSize) / BROWSER_TEXT_SIZE || 1;
}

const read = (): ScreenMeasures => ({
  width: page?.innerWidth ?? 390,
  height: page?.innerHeight ?? 844,
  insets: readInsets(),
  fontScale: readFontScale(),
  pixelRatio: page?.devicePixelRatio ?? 1,
});

export const measures = createSource<ScreenMeasures>(read());
const update = () => measures.set(read());
page?.addEventListener('resize', update);

addSwitch('setInsets', (insets: Partial<Insets>) => {
  forced = { ...measures.current().insets, ...insets };
  update();
});

addSwitch('setFontScale', (scale: number) => {
  forcedFontScale = scale;
  update();
});
