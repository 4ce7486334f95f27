import { escapeMarkup } from '../http/escapeMarkup';
import { route, text } from '../http/service';

/**
 * Title and lines are escaped here, so callers pass plain text, not markup.
 */
const page = (title: string, lines: readonly string[]) =>
  text(
    'text/html',
    `<!doctype html><meta name="viewport" content="width=device-width"><title>${escapeMarkup(title)}</title>
<style>body{font:17px/1.6 system-ui,sans-serif;max-width:38em;margin:12vh auto;padding:0 1.5em;color:#222}</style>
<h1>${escapeMarkup(title)}</h1>${lines.map((line) => `<p>${escapeMarkup(line)}</p>`).join('')}`,
  );

// The web site, as far as the app sends people there.
export const www = [
  route('GET', '/talks/:slug', ({ params }, { catalogue }) => {
    const talk = catalogue.talk(params.slug ?? '');
    // A talk may be asked for by id or by slug. The id is redirected, so that the page itself
    // appears under the slug.
    if (talk?.id === params.slug) return { status: 302, headers: { location: `/talks/${talk?.slug}` } };
    return talk && page(talk.title, [talk.speaker_name, talk.description]);
  }),
  route('GET', '/*', ({ path }) => page('VYK', [`The page ${path} of the web site.`])),
];

/** The same site without "www.". */
export const bareSite = [
  route('GET', '/*', ({ path, query }) => {
    // The question mark is added only when there is a query to carry over.
    const search = query.size > 0 ? `?${query}` : '';
    return { status: 302, headers: { location: `https://www.vyk.example${path}${search}` } };
  }),
];
