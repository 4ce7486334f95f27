/*
 * Puts together the rows of talks for the home screen. Some are fixed lists of ids, others are
 * worked out from the given talks by date, length and dubs, and the array's order is the order of
 * the rows.
 */
import english from '@/i18n/catalogues/en.json';
import type { Talk } from './talk';

export interface Ribbon {
  readonly id: string;
  readonly title: string;
  readonly type: string;
  readonly talkIds: readonly string[];
}

const NEWEST_TALKS = 25;
/**
 * The fixed lists go out as written, without a look at `talks`. An id taken out of the catalogue
 * has to leave them too.
 */
const DEMOCRACY = ['71041', '71036', '71028', '71019', '71047', '70113', '70127', '70110', '71017'];
const EDITORS_PICKS = [
  '71049',
  '71040',
  '70101',
  '71035',
  '71014',
  '71022',
  '70114',
  '71033',
  '70129',
  '71009',
  '71004',
];
const CURIOSITY = ['71043', '71018', '71027', '71007', '71025', '71001', '71034', '71003'];

/**
 * The rows of the home screen, in their order. Three of them carry the title that the app translates; one was given
 * another title, and one never had a translation.
 */
export function ribbonsOf(talks: readonly Talk[]): readonly Ribbon[] {
  const titles = english.home.ribbon;
  // Sorts a copy, since `sort` would reorder the caller's list. Talks with equal dates keep the
  // order they came in.
  const newest = [...talks].sort((a, b) => b.publishedMs - a.publishedMs);
  const ids = (list: readonly Talk[]) => list.map((talk) => talk.id);
  // A talk of 599 seconds fits, one of 600 does not. Dubbed talks stay out, as they fill ribbon
  // 303.
  const short = newest.filter((talk) => talk.durationSec < 600 && !talk.dubs);
  return [
    { id: 'newest', title: 'Newest', type: 'newest', talkIds: ids(newest.slice(0, NEWEST_TALKS)) },
    { id: '60', title: titles.editorsPicks, type: 'playlist', talkIds: EDITORS_PICKS },
    { id: '167', title: 'Small films, big questions', type: 'playlist', talkIds: CURIOSITY },
    {
      id: '303',
      title: titles.multilingualMarlune,
      type: 'playlist',
      talkIds: ids(newest.filter((talk) => talk.dubs)),
    },
    { id: '304', title: titles.talksOnDemocracy, type: 'playlist', talkIds: DEMOCRACY },
    { id: '318', title: 'Ten minutes or less', type: 'playlist', talkIds: ids(short.slice(0, 15)) },
  ];
}
