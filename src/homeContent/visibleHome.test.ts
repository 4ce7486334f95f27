/*
 * Builds small homes and checks how they are projected into a spotlight and sections, and whether
 * two homes differ in that projection. The table feeds one pair per row to the comparison, most of
 * them variations of the shared `before`. The variations are shallow copies, so the shared data
 * stays unchanged between tests.
 */
import { expect, it } from 'vitest';
import type { HomeData } from './snapshot';
import { homeData, talk } from './testHome';
import { isVisibleHomeChange, projectVisibleHome } from './visibleHome';

const NO_OVERLAYS = { translatedTitles: {}, downloadedImages: {} };
const before = homeData({ userRecommendedVideos: [talk('8'), talk('9')] });
/**
 * Ids 100 to 120: one talk more than the 20 that a ribbon shows.
 */
const manyTalks = Array.from({ length: 21 }, (_, place) => talk(`${100 + place}`));

it('puts the first recommendation into the spotlight, else the newest talk, and repeats neither', () => {
  const ids = (data: HomeData) => {
    const { spotlight, sections } = projectVisibleHome(data, NO_OVERLAYS);
    return [spotlight?.id, spotlight?.label, ...sections.map(({ cards }) => cards.map(({ id }) => id).join())];
  };
  // Talk 8 is taken from the recommendations, which leaves 9; the newest talks keep both cards, as
  // neither is in the spotlight.
  expect(ids(before)).toEqual(['8', 'home.yourlatestRecommendation', '9', '1,2', '3']);
  expect(ids(homeData())).toEqual(['1', 'home.newOnVYK', '2', '3']);
  // Sections without cards are dropped, so only the two undefined spotlight fields remain.
  expect(ids(homeData({ ribbons: [], videosFromNewest: [] }))).toEqual([undefined, undefined]);
});

const [newest, picks] = before.ribbons;
/**
 * Id 303 is the one that `isRibbonShown` refuses.
 */
const hidden = { ...picks, id: '303' } as typeof picks & object;
const long = homeData({ ribbonContents: { newest: [], 60: manyTalks } });
const cases: readonly [string, boolean, HomeData, HomeData][] = [
  ['another title', true, before, homeData({ ...before, videosFromNewest: [talk('1', { title: 'New' }), talk('2')] })],
  ['a time stamp', false, before, { ...before, videosFromNewest: [talk('1', { updatedAt: 5 }), talk('2')] }],
  ['a recommendation token', false, before, { ...before, recommendationTokens: { 9: 'a' } }],
  ['the 21st talk', false, long, { ...long, ribbonContents: { newest: [], 60: manyTalks.slice(0, 20) } }],
  ['the 20th talk', true, long, { ...long, ribbonContents: { newest: [], 60: manyTalks.slice(0, 19) } }],
  ['a ribbon that is never shown', false, before, { ...before, ribbons: [...before.ribbons, hidden] }],
  [
    'the own talks of the newest ribbon',
    false,
    before,
    { ...before, ribbonContents: { newest: manyTalks, 60: [talk('3')] } },
  ],
  ['a ribbon less', true, before, { ...before, ribbons: newest ? [newest] : [] }],
];
it.each(cases)('%s is worth an offer: %s', (_, isWorth, a, b) => {
  expect(isVisibleHomeChange(a, b, NO_OVERLAYS)).toBe(isWorth);
});

it('compares cards as they are shown, translated and with the picture on the device; the spotlight as it is', () => {
  const retitled = { ...before, videosFromNewest: [talk('1', { title: 'New', imageUrl: 'b' }), talk('2')] };
  // Talk 1 has both overlays, so its new title and picture stay covered. Talk 8 stands in the
  // spotlight, where its translation is not used and a new title therefore counts.
  const overlays = { translatedTitles: { 1: 'Neuf', 8: 'Huit' }, downloadedImages: { 1: 'file:///1.jpg' } };
  expect(isVisibleHomeChange(before, retitled, overlays)).toBe(false);
  const spotlight = { ...before, userRecommendedVideos: [talk('8', { title: 'New' }), talk('9')] };
  expect(isVisibleHomeChange(before, spotlight, overlays)).toBe(true);
});
