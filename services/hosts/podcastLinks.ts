/*
 * Turns a shared podcast link into a small page whose Open Graph tags give a preview its title and
 * description; the short links redirect to that page.
 */
import { escapeMarkup } from '../http/escapeMarkup';
import { route, text } from '../http/service';

type ShowRow = { readonly title: string };
type EpisodeRow = ShowRow & { readonly podcast_id: string };

// The service behind shared podcast links. An episode's id serves as its code.
export const podcastLinks = [
  route('GET', '/listen_links/:code', ({ params }, { catalogue }) => {
    const episode = catalogue.row('podcast_episodes', params.code ?? '') as EpisodeRow | undefined;
    const podcast = episode && (catalogue.row('podcasts', episode.podcast_id) as ShowRow | undefined);
    // Covers a missing episode and a missing podcast alike.
    if (!podcast) return undefined;
    // Titles go into a quoted attribute, so a quote mark in one would end it early if it weren't
    // escaped.
    const tag = (property: string, content: string) =>
      `<meta property="og:${property}" content="${escapeMarkup(content)}">`;
    const tags = tag('title', episode.title) + tag('description', `Listen to ${podcast.title}`);
    return text('text/html', `<!doctype html><title>${escapeMarkup(episode.title)}</title>${tags}`);
  }),
];

/**
 * The code isn't looked up here; an unknown one fails only at the listen host.
 */
export const shortPodcastLinks = [
  route('GET', '/:code', ({ params }) => ({
    status: 302,
    headers: { location: `https://listen.vyk.example/listen_links/${params.code}` },
  })),
];
