/*
 * Makes up any number of talks by putting names, titles and descriptions together from short word
 * lists. All choices come from one seeded source, and dates count back from the export instead of
 * from today, so the same count gives the same talks on any day. The speakers are drawn first, and
 * each talk then picks one of them.
 */
import { chanceOf } from './chance';
import { slugOf, subtitlesOf, viewsOf } from './sampleTalks';
import { DAY_MS, SHIPPED_AT, type Speaker, type Talk } from './talk';
import { TOPIC_IDS } from './topics';

const FIRST =
  'Ada Bram Cleo Dilan Esra Finn Greta Hugo Iris Jonas Kaya Levi Mina Noa Otis Petra Quinn Ravi Sena Timo'.split(' ');
const LAST =
  'Alder Birk Corvin Dahl Eskildsen Farrow Grieve Hollis Ibsen Jarrow Kestrel Lund Marsh Nyberg Orlow Pike'.split(' ');
const ROLES = ['Biologist', 'Teacher', 'Designer', 'Nurse', 'Engineer', 'Historian', 'Farmer', 'Composer', 'Economist'];
const OPENINGS = ['Why', 'How', 'What if', 'The day', 'The year'];
const THINGS = [
  'a river',
  'the night bus',
  'our memory',
  'a village',
  'the smallest satellite',
  'a school',
  'my neighbour',
  'an orchestra',
  'the old harbour',
  'a machine',
];
const DEEDS = [
  'learned to wait',
  'changed its mind',
  'asked for help',
  'went silent',
  'came back',
  'refused to grow',
  'told the truth',
  'kept a secret',
];
const LESSONS = [
  'about trust',
  'about time',
  'on repair',
  'on courage',
  'about money',
  'on listening',
  'about maps',
  'on sleep',
];

/** Plain talks in any number, to measure with a catalogue of real size. */
export function manyTalks(count: number): readonly Talk[] {
  // Every draw moves this one sequence on: a draw added, removed or moved changes all that come
  // after it. The count matters too, since it sets how many draws the speakers take before the
  // first talk.
  const chance = chanceOf('many talks');
  const topics = Object.keys(TOPIC_IDS);
  // Fewer speakers than talks, so that some have several: 5 talks get ceil(3.5) = 4 speakers. The
  // number at the end of the name keeps two equal draws apart.
  const speakers = Array.from({ length: Math.ceil(count * 0.7) }, (_, index): Speaker => {
    const name = `${chance.pick(FIRST)} ${chance.pick(LAST)}-${chance.pick(LAST)} ${index + 1}`;
    const role = chance.pick(ROLES);
    return { name, role, bio: `${name} has worked as a ${role.toLowerCase()} for ${chance.whole(3, 40)} years.` };
  });
  return Array.from({ length: count }, (_, index): Talk => {
    const id = String(100_001 + index);
    const speaker = chance.pick(speakers);
    const thing = chance.pick(THINGS);
    // The lists allow only 5 * 10 * 8 = 400 titles, so titles repeat in a large catalogue. The id
    // at the end of the slug, added after `slugOf` has cut the text, keeps slugs distinct.
    const title = `${chance.pick(OPENINGS)} ${thing} ${chance.pick(DEEDS)}`;
    // From 40 to 5039 whole days before the export.
    const publishedMs = SHIPPED_AT - 40 * DAY_MS - Math.floor(chance.next() * 5000) * DAY_MS;
    const ageDays = (SHIPPED_AT - publishedMs) / DAY_MS;
    // A topic drawn twice is kept once, so even six draws can leave a single topic. The age given
    // to `subtitlesOf` stops at 450 days, which holds the reach at about 0.79.
    return {
      id,
      slug: `${slugOf(`${speaker.name} ${title}`)}_${id}`,
      title,
      description: `${speaker.name} tells the story of ${thing} in ${chance.whole(3, 12)} chapters, and draws a lesson ${chance.pick(LESSONS)} that reaches further than the story itself. With pictures from ${chance.whole(2, 30)} years of work.`,
      speakers: [speaker],
      topics: [...new Set(Array.from({ length: chance.whole(2, 6) }, () => chance.pick(topics)))],
      event: `VYK Commons ${new Date(publishedMs).getUTCFullYear()}`,
      durationSec: chance.whole(170, 1500),
      publishedMs,
      filmedMs: publishedMs - chance.whole(20, 200) * DAY_MS,
      language: 'en',
      subtitles: subtitlesOf(id, 'en', Math.min(ageDays, 450)),
      kind: 'VYK Talk',
      hasPicture: true,
      views: viewsOf(id, ageDays),
      presence: 'always',
    };
  });
}
