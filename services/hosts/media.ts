/*
 * Serves every talk from one shared clip: playlists are written for the talk's own length and
 * languages, while the segments behind them come from the same few files. A player goes from the
 * master playlist to a segment or subtitle playlist, and from there to the segments or the WebVTT
 * text. The talk routes pass through ofTalk, which looks up the talk first. Podcast episodes work
 * alike, with one sound repeated to the length of the episode.
 */
import { readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import type { TalkRow } from '../catalogue/types';
import { fileBytes, repeated } from '../http/body';
import { type Answer, type Handler, json, route, text } from '../http/service';
import { clip, MEDIA_FILES, voiceFor, webvtt } from '../media/clip';
import { masterPlaylist, segmentPlaylist, subtitlePlaylist } from '../media/playlists';
import type { LiveCatalogue } from '../world/liveCatalogue';

// Streams, subtitles and podcast audio. A talk in another language lies in a folder below the talk's own.

const playlist = (body: string) =>
  text('application/vnd.apple.mpegurl', body, { headers: { 'cache-control': 'no-cache' } });
/**
 * For segments, whose bytes don't depend on the talk; playlists do, and must be asked for again.
 */
const forever = { 'cache-control': 'public, max-age=31536000, immutable' };

/** An answer about a talk that has a stream of its own. */
const ofTalk =
  (answer: (talk: TalkRow, params: Readonly<Record<string, string>>, catalogue: LiveCatalogue) => Answer): Handler =>
  ({ params }, { catalogue }) => {
    // An unknown talk and one without a stream, such as a YouTube talk, both end in undefined.
    const talk = catalogue.talk(params.talk ?? '');
    return talk?.url ? answer(talk, params, catalogue) : undefined;
  };

const master = ofTalk((talk, _, catalogue) => playlist(masterPlaylist(clip, catalogue.languages(talk.id))));

/**
 * The language folder in the path picks the voice; without one it is the talk's native language.
 */
const segments = ofTalk((talk, { language }, catalogue) =>
  playlist(segmentPlaylist(clip, voiceFor(language ?? catalogue.facts(talk.id).nativeLanguage), talk.duration)),
);

const metadata = ofTalk((talk, _, catalogue) =>
  json({
    subtitles: catalogue.languages(talk.id).map(({ code }) => ({
      code,
      webvtt: `https://media.vyk.example/${talk.id}/subtitles/${code}.vtt`,
    })),
  }),
);

/**
 * Read at the first podcast request and then kept, so later ones don't touch the disk.
 */
let podcastSound: Buffer | undefined;
/** Some episodes don't tell how long they are. */
const UNTOLD_SEC = 60;

export const media = [
  route('GET', '/podcasts/:episode.mp3', ({ params }, { catalogue }) => {
    const episode = catalogue.row('podcast_episodes', params.episode ?? '');
    // The row must have a duration field, though its value may be empty or zero; the size below
    // then counts as for 60 seconds.
    if (!episode || !('duration' in episode)) return undefined;
    const { file, bytes, durationSec } = clip.podcast;
    podcastSound ??= readFileSync(new URL(file, MEDIA_FILES));
    // Bytes grow in step with time: if the sound had 80000 bytes for 5 seconds, an episode of 60
    // seconds would get 960000.
    const size = Math.round(((Number(episode.duration) || UNTOLD_SEC) / durationSec) * bytes);
    return { headers: { 'content-type': 'audio/mpeg' }, body: repeated(podcastSound, size) };
  }),
  route('GET', '/clip/:voice/:segment.ts', async ({ params }) => {
    const segment = clip.segments[Number(params.segment)];
    // A number past the end, or text that is no number, finds no segment.
    if (!segment) return undefined;
    // The file name comes from the clip's list and the folder from voiceFor, so the path of the
    // request only chooses among them.
    const file = new URL(`hls/${voiceFor(params.voice ?? '')}/${segment.file}`, MEDIA_FILES);
    const body = await fileBytes(fileURLToPath(file));
    return { headers: { 'content-type': 'video/mp2t', ...forever }, body };
  }),
  // Some talks lie in a folder of projects, which must not be taken for a talk with a language.
  ...['/project_masters', ''].flatMap((folder) => [
    route('GET', `${folder}/:talk/manifest.m3u8`, master),
    route('GET', `${folder}/:talk/video.m3u8`, segments),
    route('GET', `${folder}/:talk/metadata.json`, metadata),
    route(
      'GET',
      `${folder}/:talk/subtitles/:code.m3u8`,
      ofTalk((talk, { code = '' }) => playlist(subtitlePlaylist(code, talk.duration))),
    ),
    route(
      'GET',
      `${folder}/:talk/subtitles/:code.vtt`,
      ofTalk((talk, { code = '' }) => text('text/vtt', webvtt(code, talk.duration))),
    ),
    route('GET', `${folder}/:talk/:language/manifest.m3u8`, master),
    route('GET', `${folder}/:talk/:language/video.m3u8`, segments),
    route('GET', `${folder}/:talk/:language/metadata.json`, metadata),
  ]),
];
