/*
 * Pins down the exact addresses that the resizing module builds and takes apart again. Whole
 * strings are compared, so the order of the parameters counts as much as their values.
 */
import { expect, test } from 'vitest';
import { imageHosts, type PixmillOptions, plimp, plimpable, unplimp } from './pixmill';

const PICTURE = 'https://images.vyk.example/talks/1.jpg';
const RESIZED = 'https://pixmill.vyk.example/r/images.vyk.example/talks/1.jpg';
/**
 * Reads `u[r]=2&u[s]=0.5&u[a]=0.8&u[t]=0.03` once decoded: the sharpening that applies unless a
 * call turns the defaults off.
 */
const SHARP = 'u%5Br%5D=2&u%5Bs%5D=0.5&u%5Ba%5D=0.8&u%5Bt%5D=0.03';

// Defaults come first and the caller's options after them, which is why `op` and `c` lead and
// `gravity` from `align` comes last. Without both width and height the default `fit` adds nothing.
test('options become the query that the service understands', () => {
  const cases: [PixmillOptions, string][] = [
    [{}, `?${SHARP}&quality=82`],
    [{ width: 414, height: 233, align: 'top' }, `?op=%5E&c=414%2C233&${SHARP}&quality=82&w=414&h=233&gravity=n`],
    [{ width: 150, height: 150, fit: true }, `?op=%5E&c=150%2C150&gravity=t&${SHARP}&quality=82&w=150&h=150`],
    [{ defaults: false }, ''],
    [{ defaults: false, 'crop-width': 10, 'crop-height': '20', 'crop-x': 5 }, '?precrop=10%2C20%2C5%2C0'],
    [{ defaults: false, blur: true, gamma: { red: 2 }, greyscale: 0.5 }, '?blur=0%2C2&gamma=2%2C1%2C1&grayscale=50'],
    [{ defaults: false, query: { 'a b': '&' } }, '?a%20b=%26'],
  ];
  for (const [options, query] of cases) expect(plimp(PICTURE, options)).toBe(RESIZED + query);
  // A size that isn't a number throws instead of ending up in the address.
  expect(() => plimp(PICTURE, { width: 'abc' })).toThrow('"abc" is not a finite number');
});

test('an address resized before counts as the picture it shows', () => {
  const wrapped = plimp(PICTURE, { width: 10 });
  // The old `w=10` goes away with the wrapper; only the new call's options count.
  expect(plimp(wrapped)).toBe(plimp(PICTURE));
  // Wraps a wrapped address once more under an alias, so two rounds of unwrapping are needed.
  expect(unplimp(`https://img.vyk.example/r/${wrapped.slice('https://'.length)}`)).toBe(PICTURE);
  expect(unplimp('//pixmill.vyk.example/r/images.vyk.example/1.jpg?w=1')).toBe('//images.vyk.example/1.jpg');
  // Its host is now the service's own, which is not in the list of picture hosts.
  expect(plimpable(wrapped)).toBe(false);
});

test('pictures of other hosts keep their address, odd characters are escaped', () => {
  // Neither the size nor the escaping touches an address that the service would not accept.
  expect(plimp('https://elsewhere.example/a(1).jpg', { width: 10 })).toBe('https://elsewhere.example/a(1).jpg');
  expect(plimp("https://images.vyk.example/it's(1).jpg", { defaults: false })).toBe(
    'https://pixmill.vyk.example/r/images.vyk.example/it%27s%281%29.jpg',
  );
  // 26 names under the common domain and 6 full host names; a duplicate would make the set
  // smaller.
  expect(new Set(imageHosts).size).toBe(32);
});
