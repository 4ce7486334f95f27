import { HOSTS } from '@/platform/hosts';

/** What the maker's shows need beside their rows in the catalogue, by podcast id. */
interface Show {
  readonly id: string;
  readonly picture: string;
  readonly apple: string;
  readonly spotify: string;
}

/** The number behind the picture's address changes with the picture, so that no old one stays in a cache. */
const show = (id: string, slug: string, appleId: number, spotify: string, pictureVersion = 1): Show => ({
  id,
  picture: `${HOSTS.images}/podcasts/${slug}-16x9.jpg?${pictureVersion}`,
  apple: `us/podcast/${slug}/id${appleId}`,
  spotify,
});

const SHOWS: readonly Show[] = [
  show('1', 'vyk-talks-daily', 1507919381, 'u8jzPde0IgxLd6GncfBAep'),
  show('2', 'worth-your-while', 1515838762, 'fJBd0Kh8oOOL8dKLzdocJ2'),
  show('3', 'the-long-question', 1523758143, 'isAjIhKtJ0RlgLKOmxgJTe'),
  show('4', 'small-experiments', 1531677524, 'KdNnFRIBXuDL7DxtpYlSXp'),
  show('5', 'cities-after-dark', 1539596905, 'fKtHF4vUCsMehGAkWvj7FA'),
  show('6', 'body-of-evidence', 1547516286, 'c9QeWJKY40uvSwMFLZDe1f'),
  show('7', 'field-notes', 1555435667, '8rESQedUStPKR0CsTy4Qwb'),
  show('8', 'the-kindness-ledger', 1563355048, '8DwkNhFdnXsiVpzz63FfkC'),
  show('9', 'machines-like-these', 1571274429, 'zJr4i0B3JrTAwR4y9ojflj'),
  show('10', 'second-drafts', 1579193810, 'oQoaF1LlqsajAIxNKu8iS2'),
  show('11', 'open-water', 1587113191, 'G8NPRVdD53X83RZJzzzzgE'),
  show('12', 'the-money-room', 1595032572, 'OzdmenCkhvMdgaKjIg8xNb'),
  show('13', 'rootstock', 1602951953, 'e3nNyjOq9wMxEhh2FDEEtf'),
  show('14', 'quiet-leaders', 1610871334, 'jgVvVqE1SkHbn88HxjSI6b'),
  show('15', 'sound-mind', 1618790715, 'WHtP3fS2qHx6kwXoIIXGvO'),
  show('16', 'borrowed-words', 1626710096, 'oNZYW2mZp0zVZomHFwUbbY'),
  show('17', 'the-repair-shop', 1634629477, 'rEqmSM9wCZ7Uw9xfogoEmv'),
  show('18', 'night-sky-hour', 1642548858, 'nEN5N1aE6PwZPf1Qh6yYTW'),
  show('19', 'unreliable-maps', 1650468239, 'mE4lBYOvfZ8UzDzV8fUkki'),
  show('20', 'small-print', 1658387620, 'bjL5DZPjN0MEQ7wjJJibaZ'),
  show('21', 'fair-play', 1666307001, 'UPgHV7iB3m03nbqnsGpWLu'),
  show('22', 'the-learning-curve', 1674226382, 'qIA1id6Vw5DQL05HA064Gi'),
  show('23', 'design-matters-here', 1682145763, 'IjHGb3CXlMaXZjljENUhJd'),
  show('24', 'tomorrow-slowly', 1690065144, 'uRHHJEYXg4JdpmrcXgGCJb'),
];

/** The wide picture of each show. The catalogue's own rows hold only the square one. */
export const PODCASTS_THUMBAILS_16x9: Readonly<Record<string, string>> = Object.fromEntries(
  SHOWS.map(({ id, picture }) => [id, picture]),
);

/** Where other podcast apps have each show. */
export const PODCASTS_APPLE_SPOTIFY_LINKS: Readonly<
  Record<string, { readonly apple: string; readonly spotify: string }>
> = Object.fromEntries(SHOWS.map(({ id, apple, spotify }) => [id, { apple, spotify }]));
