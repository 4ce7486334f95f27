/**
 * The dubbed talks that ship with the app, so that dubbed audio is there before the first content sync and without one.
 * Their version is computed from ids and player data: changing either makes every installation apply the list again.
 */
import { HOSTS } from '@/platform/hosts';
import type { VocariPlayerData } from './playerData';

/**
 * One shipped talk in the shape the seed reads. `id` and `playerData` make up the version and feed
 * the updates of existing rows. The other fields reach the database just when a new cache row is
 * built, so a changed duration, for example, leaves rows that are already there as they are.
 */
export interface VocariSeedTalk {
  /**
   * Identifies the row in both video tables and is stored as its `videoId` too. To the seed a
   * changed id is a new talk: it does not remove the row under the old one.
   */
  readonly id: string;
  /**
   * Becomes the `mediaSlug` of a new row when `mediaProjectVersionIdentifier` is empty.
   */
  readonly slug: string;
  /**
   * Feeds the slug built by `talk` and through it `mediaProjectVersionIdentifier`. A corrected
   * title therefore changes the version, although the title itself is not hashed.
   */
  readonly title: string;
  /**
   * Has no part in the version: correcting a description alone does not make the seed run again.
   */
  readonly description: string;
  /** Seconds. */
  readonly duration: number;
  /**
   * Stored as `speakerName`. It opens the slug, so a new spelling changes the version just as a
   * new title does.
   */
  readonly presenterDisplayName: string;
  readonly videoContext: string;
  /**
   * ISO time with its zone, stored in milliseconds: `2025-06-17T14:00:00Z` becomes 1750168800000.
   * Text that cannot be parsed becomes 0.
   */
  readonly publishedAt: string;
  /**
   * A date without a time, which `Date.parse` reads as midnight UTC and not as local midnight:
   * `2025-04-08` becomes 1744070400000 on a device in any time zone.
   */
  readonly recordedOn: string;
  /**
   * The seed takes the first image and ignores the rest; an empty list gives a row without an
   * image address.
   */
  readonly primaryImageSet: readonly { readonly url: string }[];
  /**
   * The identifier is required here on top of what the player data type asks for, because new rows
   * take their `mediaSlug` from it.
   */
  readonly playerData: VocariPlayerData & { readonly mediaProjectVersionIdentifier: string };
}

/**
 * The eleven languages a talk is dubbed into. English is absent because it is the native language,
 * whose stream stands under `resources.hls`; together they make the twelve languages that the
 * seed's test expects. Each code is both a key of `dubbedVideoStreams` and a folder in the
 * stream's path, so renaming one changes the address as well. The order counts too: it carries
 * over into the JSON text that is hashed, so sorting this list anew would change the version.
 */
const DUBS = ['ar', 'de', 'es', 'fr', 'it', 'ja', 'ko', 'pt-br', 'ru', 'tr', 'zh-cn'];
/** Two talks were dubbed before the language codes were settled. */
const EARLY_DUBS: Readonly<Record<string, readonly string[]>> = {
  '70108': DUBS.map((code) => (code === 'zh-cn' ? 'cmn' : code)),
  '70121': DUBS.map((code) => (code === 'zh-cn' ? 'cmn' : code === 'pt-br' ? 'pt' : code)),
};

/**
 * Builds a full talk from the facts that differ between talks; slug, image and stream addresses
 * are derived from them. Seven of the eight parameters are strings, so the compiler does not
 * notice when two are swapped. Mind the order of the dates: recording first, publication second.
 * Both parse either way round, and a mix-up would just show as wrong timestamps.
 */
function talk(
  id: string,
  presenterDisplayName: string,
  title: string,
  duration: number,
  videoContext: string,
  recordedOn: string,
  publishedAt: string,
  description: string,
): VocariSeedTalk {
  // The order of the steps matters. NFD splits an accented letter into its base and a mark, so `í`
  // turns into `i` once the marks are removed; without it the whole letter would become an
  // underscore. Apostrophes go in the same step, so `can’t` gives `cant` and not `can_t`. Lower
  // case has to come before the next replacement, which would otherwise swallow capitals. That
  // replacement turns each run of other characters into one underscore, so trimming a single one
  // at each end is enough. `Small courage, repeated daily` ends up as
  // `small_courage_repeated_daily`.
  const slug = `${presenterDisplayName} ${title}`
    .normalize('NFD')
    .replace(/[\u0300-\u036f'’]/g, '')
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, '_')
    .replace(/^_|_$/g, '');
  // The folder of the talk on the media host. The original stream and its metadata lie directly in
  // it, each dub one level below: for id 70101 the French stream is `70101/fr/manifest.m3u8` and
  // the original `70101/manifest.m3u8`. For the two early talks the older code is also the folder,
  // as in `70108/cmn/manifest.m3u8`. The test expects the metadata address to be derivable from
  // the original stream's address, so the two have to move together.
  const media = `${HOSTS.media}/${id}`;
  return {
    id,
    slug,
    title,
    description,
    duration,
    presenterDisplayName,
    videoContext,
    publishedAt,
    recordedOn,
    primaryImageSet: [{ url: `${HOSTS.images}/talks/${id}.jpg` }],
    playerData: {
      mediaProjectVersionIdentifier: `${slug}-1`,
      nativeLanguage: 'en',
      dubbedVideoStreams: Object.fromEntries(
        (EARLY_DUBS[id] ?? DUBS).map((code) => [code, `${media}/${code}/manifest.m3u8`]),
      ),
      resources: { hls: { stream: `${media}/manifest.m3u8`, metadata: `${media}/metadata.json` } },
    },
  };
}

/**
 * Ids must be unique, since the seed looks rows up by them. A talk added here reaches
 * installations whose synced table is still empty; elsewhere it is skipped unless its id is
 * already stored. Changed streams are limited too: where a seed has run before, they fill empty
 * columns and do not replace stored ones. The tests expect 29 entries, in the totals and in the
 * counters of the log line, so adding or removing a talk means changing those numbers as well.
 */
export const VOCARI_SEED_TALKS: readonly VocariSeedTalk[] = [
  talk(
    '70101',
    'Maren Solvik',
    'The forest that learned to wait',
    742,
    'VYK Harbour 2025',
    '2025-04-08',
    '2025-06-17T14:00:00Z',
    'Some seeds lie in the soil for a century before they sprout. Ecologist Maren Solvik follows one burnt valley through nine years of patience and asks what our own repair work could learn from plants that refuse to hurry.',
  ),
  talk(
    '70102',
    'Jonah Ekwueme',
    'How to disagree at dinner',
    655,
    'VYK Commons 2025',
    '2025-02-20',
    '2025-05-06T14:00:00Z',
    'Mediator Jonah Ekwueme has sat between neighbours, brothers and two rival football clubs. He shares the three questions that keep a table together when opinions fall apart, and the one sentence that never helps.',
  ),
  talk(
    '70103',
    'Lucía Ferrandis',
    'A robot that asks for help',
    588,
    'VYK Workshop',
    '2025-03-11',
    '2025-07-01T14:00:00Z',
    'The most useful machine in the hospital where Lucía Ferrandis works is also the most modest: it knows when it does not know. A short, hands-on talk about building doubt into engineering.',
  ),
  talk(
    '70104',
    'Tomasz Wierzba',
    'What bees do in the dark',
    811,
    'VYK Harbour 2024',
    '2024-04-16',
    '2024-08-13T14:00:00Z',
    'Inside a hive there is no light, yet thousands of bees agree on a route across five kilometres of countryside. Biologist Tomasz Wierzba plays the sounds of that conversation and translates a few sentences.',
  ),
  talk(
    '70105',
    'Priya Nambeesan',
    'The doctor who prescribed a bus line',
    697,
    'VYK Health 2025',
    '2025-01-28',
    '2025-04-15T14:00:00Z',
    'When patients kept missing their appointments, Priya Nambeesan stopped looking at medicines and started looking at timetables. A story of how a small change in transport lowered blood pressure in a whole district.',
  ),
  talk(
    '70106',
    'Elias Thornbury',
    'Seven minutes of honest silence',
    431,
    'VYK Salon',
    '2024-11-05',
    '2025-01-21T15:00:00Z',
    'Sound recordist Elias Thornbury has spent twenty years looking for places without engines. He brings back what he found, and invites an audience of two thousand to hear it together.',
  ),
  talk(
    '70107',
    'Noor Haddadin',
    'Cooking with the last litre of water',
    774,
    'VYK Commons 2024',
    '2024-09-19',
    '2024-12-03T15:00:00Z',
    'Chef Noor Haddadin grew up in a house where water came twice a week. She turns the rules of her grandmother’s kitchen into a way to think about everything we believe we have enough of.',
  ),
  talk(
    '70108',
    'Wei-Lin Castellan',
    'The bridge that was built twice',
    902,
    'VYK Harbour 2023',
    '2023-04-18',
    '2023-07-11T14:00:00Z',
    'An engineer finds a mistake in her own finished bridge and has one night to decide whom to call. Wei-Lin Castellan on the price of speaking up, and on the colleagues who made it cheaper.',
  ),
  talk(
    '70109',
    'Anselm Okpara',
    'Why my students mark my exams',
    618,
    'VYK Learning 2025',
    '2025-05-14',
    '2025-08-19T14:00:00Z',
    'Teacher Anselm Okpara handed the red pen to a class of fifteen-year-olds. What they did with it changed the way his school thinks about fairness, effort and second attempts.',
  ),
  talk(
    '70110',
    'Greta Lindqvist-Moss',
    'A map of everything that is missing',
    845,
    'VYK Harbour 2025',
    '2025-04-10',
    '2025-09-02T14:00:00Z',
    'Maps show what somebody thought worth drawing. Cartographer Greta Lindqvist-Moss charts the gaps: streets without names, wells without dots, and the people who fill them in by hand.',
  ),
  talk(
    '70111',
    'Rafael Quintanar',
    'The song your city is humming',
    566,
    'VYK Salon',
    '2025-02-04',
    '2025-03-25T15:00:00Z',
    'Transformers, tram lines and ventilation shafts all have a pitch. Composer Rafael Quintanar tunes an orchestra to one neighbourhood and finds out that its residents already know the melody.',
  ),
  talk(
    '70112',
    'Sunniva Aldahl',
    'Ice remembers more than we do',
    733,
    'VYK Climate 2024',
    '2024-10-22',
    '2025-02-11T15:00:00Z',
    'A metre of ice holds a generation of weather. Glaciologist Sunniva Aldahl reads one drill core from top to bottom, from last winter to the year in which a volcano hid the summer.',
  ),
  talk(
    '70113',
    'Dario Bellweather',
    'The company that stopped growing on purpose',
    689,
    'VYK Work 2025',
    '2025-03-27',
    '2025-06-03T14:00:00Z',
    'Dario Bellweather’s furniture workshop had a waiting list of three years and an offer from an investor. He explains why forty people voted to stay forty people, and what happened to their prices, their sleep and their chairs.',
  ),
  talk(
    '70114',
    'Hana Miyazono',
    'How to fold a telescope',
    794,
    'VYK Workshop',
    '2024-06-12',
    '2024-09-24T14:00:00Z',
    'A mirror as wide as a tennis court has to fit into a rocket as narrow as a bus. Engineer Hana Miyazono borrows a pleat from paper folding and shows it live, with a sheet of foil and a great deal of tape.',
  ),
  talk(
    '70115',
    'Callum Abernethy-Ruiz',
    'In praise of the second-best idea',
    522,
    'VYK Commons 2025',
    '2025-02-21',
    '2025-05-27T14:00:00Z',
    'The best idea in the room often needs a miracle; the second-best needs a Tuesday. Designer Callum Abernethy-Ruiz makes the case for plans that survive contact with people.',
  ),
  talk(
    '70116',
    'Zeynep Karalioglu',
    'What prisoners taught me about time',
    876,
    'VYK Harbour 2024',
    '2024-04-18',
    '2024-07-16T14:00:00Z',
    'For eleven years Zeynep Karalioglu taught watchmaking behind a wall. Her students built clocks for railway stations that they could not visit, and a way to count days that made them shorter.',
  ),
  talk(
    '70117',
    'Oluwaseun Pryce',
    'Your phone is a weather station',
    603,
    'VYK Climate 2025',
    '2025-06-05',
    '2025-09-16T14:00:00Z',
    'Forecasts are weakest where people need them most. Meteorologist Oluwaseun Pryce links thousands of ordinary pressure sensors into one network and warns fishing villages an hour earlier.',
  ),
  talk(
    '70118',
    'Ilse Vandermeulen',
    'The museum of things nobody stole',
    712,
    'VYK Salon',
    '2024-05-07',
    '2024-08-27T14:00:00Z',
    'Curator Ilse Vandermeulen returned four hundred objects to the places they came from. The empty cases drew more visitors than the full ones, and began better conversations.',
  ),
  talk(
    '70119',
    'Mateo Sandoval-Frick',
    'Teaching my daughter to fall',
    489,
    'VYK Commons 2024',
    '2024-09-20',
    '2024-11-12T15:00:00Z',
    'Mateo Sandoval-Frick catches acrobats for a living. When his daughter began to climb everything in sight, he had to learn the hardest grip of all: the one that opens in time.',
  ),
  talk(
    '70120',
    'Aoife Carrigan',
    'A language with one speaker left',
    827,
    'VYK Harbour 2025',
    '2025-04-09',
    '2025-07-22T14:00:00Z',
    'Linguist Aoife Carrigan spent two winters with a woman who had no one left to talk to in her mother tongue. Together they made a dictionary, a radio play and, by accident, eleven new speakers.',
  ),
  talk(
    '70121',
    'Nikolai Brandvold',
    'The mathematics of a fair queue',
    541,
    'VYK Learning 2023',
    '2023-10-03',
    '2024-01-16T15:00:00Z',
    'First come, first served sounds just until you look at who can come first. Mathematician Nikolai Brandvold rebuilds the waiting list of a clinic, with coloured chairs and a little algebra.',
  ),
  talk(
    '70122',
    'Thandeka Mokoena-Hart',
    'Why I give my inventions away',
    668,
    'VYK Work 2024',
    '2024-03-13',
    '2024-06-04T14:00:00Z',
    'A water pump made of bicycle parts now runs in nineteen countries, and its inventor has never sent an invoice. Thandeka Mokoena-Hart explains what came back instead.',
  ),
  talk(
    '70123',
    'Bastien Courvoyer',
    'The smell of a memory',
    594,
    'VYK Health 2024',
    '2024-01-30',
    '2024-04-09T14:00:00Z',
    'Perfumer Bastien Courvoyer works with people who are losing their past. He opens a case of forty small bottles, and one of them brings back an entire schoolyard.',
  ),
  talk(
    '70124',
    'Ingrid Falkenrath',
    'Deep water has a slow pulse',
    859,
    'VYK Climate 2025',
    '2025-06-06',
    '2025-10-07T14:00:00Z',
    'Once in a thousand years, a drop of sea water travels round the whole planet. Oceanographer Ingrid Falkenrath has listened to that journey with instruments that sleep for months and surface for minutes.',
  ),
  talk(
    '70125',
    'Samir Joubran-Lowe',
    'An architect’s apology to the rain',
    721,
    'VYK Harbour 2023',
    '2023-04-19',
    '2023-08-22T14:00:00Z',
    'For decades cities have rushed rain into pipes. Samir Joubran-Lowe designed some of those pipes. Now he builds squares that are allowed to flood, and children who know exactly when.',
  ),
  talk(
    '70126',
    'Paloma Esterházy-Diaz',
    'Small courage, repeated daily',
    476,
    'VYK Commons 2025',
    '2025-02-20',
    '2025-04-29T14:00:00Z',
    'Paloma Esterházy-Diaz froze on stage at nineteen and did not speak in public for eight years. She came back one bus ticket, one phone call and one question at a time, and kept the list.',
  ),
  talk(
    '70127',
    'Kwabena Ashworth',
    'The village that owns its internet',
    784,
    'VYK Work 2025',
    '2025-03-26',
    '2025-08-05T14:00:00Z',
    'No company would lay a cable up the valley, so the valley dug the trench itself. Kwabena Ashworth on mud, fibre, a very long annual meeting, and the fastest connection in the region.',
  ),
  talk(
    '70128',
    'Yuki Tanemura-Bell',
    'What a chess engine can’t enjoy',
    637,
    'VYK Learning 2025',
    '2025-05-15',
    '2025-09-30T14:00:00Z',
    'The strongest player in the world is a program, and it has never had a favourite game. Grandmaster Yuki Tanemura-Bell shows three beautiful mistakes and defends the pleasure of making them.',
  ),
  talk(
    '70129',
    'Leonie Hartgrave',
    'Letters to people not yet born',
    698,
    'VYK Salon',
    '2025-09-09',
    '2025-11-18T15:00:00Z',
    'Archivist Leonie Hartgrave collects messages with a delivery date in the next century. Some are warnings, some are recipes. She reads five of them, and asks the audience to write the sixth.',
  ),
];
