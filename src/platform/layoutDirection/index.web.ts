import { locales } from '../locales';
import { page } from '../page';
import { restart } from '../restart';
import type { LayoutDirection } from './types';

const KEY = 'layoutDirection';
type Direction = 'ltr' | 'rtl';

const isDirection = (value: unknown): value is Direction => value === 'ltr' || value === 'rtl';

/** Where the browser grants no storage, the window's name outlives the reload; it holds only then, so it counts first. */
function stored(): Direction | undefined {
  const named = page?.name.match(/^layoutDirection=(\w+)$/)?.[1];
  if (isDirection(named)) return named;
  try {
    const value = page?.localStorage.getItem(KEY);
    return isDirection(value) ? value : undefined;
  } catch {
    return undefined;
  }
}

function store(direction: Direction): void {
  if (!page) return;
  try {
    page.localStorage.setItem(KEY, direction);
    page.name = '';
  } catch {
    page.name = `${KEY}=${direction}`;
  }
}

// Nothing forced yet: as a phone does, the layout follows the device's first language.
const inForce: Direction = stored() ?? locales.all()[0]?.direction ?? 'ltr';
// Before anything is drawn, so that the first picture is already the right way round.
if (page) page.document.documentElement.dir = inForce;

export const layoutDirection: LayoutDirection = {
  isRtl: () => inForce === 'rtl',
  force: async (direction) => store(direction),
  restart: () => void restart('layout direction'),
};
