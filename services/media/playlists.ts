import type { LanguageRow } from '../catalogue/types';
import type { Clip } from './types';

/** One picture quality, with the talk's subtitles beside it. Addresses are relative, so any talk can use it. */
export function masterPlaylist(clip: Clip, languages: readonly LanguageRow[]): string {
  const subtitles = languages.map(
    ({ code, name }) =>
      `#EXT-X-MEDIA:TYPE=SUBTITLES,GROUP-ID="subs",NAME="${name}",LANGUAGE="${code}",DEFAULT=NO,AUTOSELECT=NO,URI="subtitles/${code}.m3u8"`,
  );
  const stream = [
    `BANDWIDTH=${clip.bitsPerSecond}`,
    `RESOLUTION=${clip.width}x${clip.height}`,
    `CODECS="${clip.codecs}"`,
    ...(languages.length > 0 ? ['SUBTITLES="subs"'] : []),
  ];
  return lines('#EXTM3U', '#EXT-X-VERSION:3', ...subtitles, `#EXT-X-STREAM-INF:${stream.join(',')}`, 'video.m3u8');
}

/** The clip again and again for as long as the talk lasts. Each new start is a break in the time stamps. */
export function segmentPlaylist(clip: Clip, voice: string, durationSec: number): string {
  const target = Math.ceil(Math.max(...clip.segments.map((segment) => segment.durationSec)));
  const list: string[] = [];
  let left = durationSec;
  for (let index = 0; left > 0.5; index = (index + 1) % clip.segments.length) {
    const segment = clip.segments[index];
    // The last piece may run a little past the end, as real ones do.
    if (!segment || (list.length > 0 && left < segment.durationSec / 2)) break;
    if (index === 0 && list.length > 0) list.push('#EXT-X-DISCONTINUITY');
    list.push(`#EXTINF:${segment.durationSec.toFixed(5)},`, `/clip/${voice}/${index}.ts`);
    left -= segment.durationSec;
  }
  const head = ['#EXT-X-VERSION:3', `#EXT-X-TARGETDURATION:${target}`, '#EXT-X-MEDIA-SEQUENCE:0'];
  return lines('#EXTM3U', ...head, '#EXT-X-PLAYLIST-TYPE:VOD', ...list, '#EXT-X-ENDLIST');
}

export function subtitlePlaylist(code: string, durationSec: number): string {
  const head = ['#EXT-X-VERSION:3', `#EXT-X-TARGETDURATION:${Math.ceil(durationSec)}`, '#EXT-X-PLAYLIST-TYPE:VOD'];
  return lines('#EXTM3U', ...head, `#EXTINF:${durationSec},`, `${code}.vtt`, '#EXT-X-ENDLIST');
}

const lines = (...list: readonly string[]) => `${list.join('\n')}\n`;
