/*
 * Turns a picture address into an SVG answer, whatever extension the address carries. The path
 * decides what is drawn and the picture's own shape, the query only the size it is shown at: the
 * drawing keeps its own coordinates in the viewBox and is scaled, and cropped where the asked
 * shape differs. Speakers and talks are drawn from the id alone, while a podcast is looked up
 * first for its title.
 */
import { type Answer, text } from '../http/service';
import type { LiveCatalogue } from '../world/liveCatalogue';
import { drawPodcast } from './podcast';
import { drawSpeaker } from './speaker';
import { drawTalk } from './talk';

const WIDE = { width: 1600, height: 900 };
const SQUARE = { width: 1000, height: 1000 };

const MAX_SIDE = 4000;

/**
 * The picture behind an address: `/talks/<id>.jpg`, `/speakers/<id>.jpg`, `/podcasts/<id>.jpg` (or
 * `<id>-16x9.jpg`, where the show's name as in `field-notes` does as well).
 * `/missing.jpg` is not there, and `/silent.jpg` never answers.
 */
export function pictureAt(path: string, query: URLSearchParams, catalogue: LiveCatalogue): Answer | undefined {
  if (path === '/missing.jpg') return undefined;
  if (path === '/silent.jpg') return { body: { kind: 'silence' } };
  // A path that fits no pattern becomes a talk seeded with the whole path, so it still gets a
  // picture.
  const [, kind = 'talks', id = path] = /^\/(speakers|podcasts|talks)\/([^/]+?)(?:\.\w+)?$/.exec(path) ?? [];
  const show = id.replace(/-16x9$/, '');
  const podcast = kind === 'podcasts' ? catalogue.podcast(show) : undefined;
  const own = kind === 'talks' || id !== show ? WIDE : SQUARE;

  const { width, height } = sizeOf(query, own);
  const drawing =
    kind === 'speakers'
      ? drawSpeaker(id)
      : kind === 'podcasts'
        ? drawPodcast(podcast?.id ?? show, podcast?.title ?? 'VYK', own)
        : drawTalk(id);
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${own.width} ${own.height}" preserveAspectRatio="xMidYMid slice">${drawing}</svg>`;
  return text('image/svg+xml', svg, { headers: { 'cache-control': 'public, max-age=31536000' } });
}

/** The asked size; one side alone keeps the picture's own shape. */
function sizeOf(query: URLSearchParams, own: typeof WIDE) {
  // Missing, negative and non-numeric values all become 0, which the lines below read as not
  // asked.
  const side = (name: string) => Math.min(MAX_SIDE, Math.max(0, Math.round(Number(query.get(name)) || 0)));
  const width = side('w');
  const height = side('h');
  if (width && height) return { width, height };
  // With w=800 a wide picture gets 800 * 900 / 1600 = 450 for its height.
  if (width) return { width, height: Math.round((width * own.height) / own.width) };
  if (height) return { width: Math.round((height * own.width) / own.height), height };
  return own;
}
