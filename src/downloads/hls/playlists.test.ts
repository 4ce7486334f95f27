/*
 * Checks the playlist functions on plain text, without network or files. Addresses are resolved
 * and turned into file names, a master playlist is read and written again from what was read, and
 * a media playlist is rewritten. The choices of one picture and of one sound a language are
 * checked on small lists.
 */
import { expect, it } from 'vitest';
import { chooseAudio } from './downloadHls';
import {
  getFilename,
  parseMasterPlaylist,
  parseMediaPlaylist,
  resolveUrl,
  rewriteMediaPlaylist,
  selectVariant,
  writeMasterPlaylist,
} from './playlists';

const BASE = 'https://media/talks/7/master.m3u8?x=/1';

// In the third address "%" is dropped, and what is left of the query, "a20b", goes in front of the
// last dot, so that the file keeps its ending.
it.each([
  ['https://media/a/seg-1.m4s?v=2&q=7', 'seg-1_v_2_q_7.m4s'],
  ['https://media/a/chunk?part=5', 'chunk_part_5'],
  ['https://media/a/one.two.ts?a%20b', 'one.two_a20b.ts'],
  ['https://media/a/plain.ts', 'plain.ts'],
])('%s is called %s', (url, name) => expect(getFilename(url)).toBe(name));

it('finds addresses from where the playlist lies', () => {
  const from = 'https://media/talks/7/master.m3u8';
  expect(['https://cdn/a.ts', 'a.ts', '/a.ts'].map((uri) => resolveUrl(uri, from))).toEqual([
    'https://cdn/a.ts',
    'https://media/talks/7/a.ts',
    'https://media/a.ts',
  ]);
  // A base without a scheme has no origin to put in front, so the address comes back as it was.
  expect(resolveUrl('/a.ts', 'nowhere')).toBe('/a.ts');
});

it('reads pictures, subtitles and sounds, and writes them for the device', () => {
  // Holds what trips a simple reader: a comma inside quotes, a small "yes", a carriage return, an
  // audio line without an address, and a stream line with a tag behind it where its address should
  // be.
  const master = parseMasterPlaylist(
    `#EXTM3U
#EXT-X-MEDIA:TYPE=SUBTITLES,GROUP-ID="s",LANGUAGE="fr",NAME="Français, complet",DEFAULT=YES,URI="fr.m3u8"
#EXT-X-MEDIA:TYPE=AUDIO,GROUP-ID="a",LANGUAGE="en",NAME="English",DEFAULT=yes,AUTOSELECT=YES,URI="/en.m3u8"\r
#EXT-X-MEDIA:TYPE=AUDIO,GROUP-ID="a",LANGUAGE="en",NAME="In the picture"
#EXT-X-MEDIA:TYPE=CLOSED-CAPTIONS,GROUP-ID="c",LANGUAGE="en",URI="cc.m3u8"

#EXT-X-STREAM-INF:AVERAGE-BANDWIDTH=5,BANDWIDTH=900000,CODECS="avc1,mp4a"
sd.m3u8
#EXT-X-STREAM-INF:BANDWIDTH=7
#EXT-X-OTHER`,
    'https://media/7/master.m3u8',
  );
  // One variant is left, since the last stream line has no address. Its bandwidth is 900000 and
  // not the 5 of AVERAGE-BANDWIDTH, which ends in the same word.
  expect(master).toEqual({
    variants: [{ bandwidth: 900000, uri: 'https://media/7/sd.m3u8' }],
    subtitles: [{ language: 'fr', name: 'Français, complet', groupId: 's', uri: 'https://media/7/fr.m3u8' }],
    audioTracks: [
      {
        language: 'en',
        name: 'English',
        groupId: 'a',
        uri: 'https://media/en.m3u8',
        isDefault: true,
        isAutoselect: true,
      },
    ],
  });
  const [variant] = master.variants;
  if (!variant) throw new Error('no variant');
  // Adds the place on the device, which the writer needs and the parser can't know.
  const beside = <R extends object>(list: readonly R[]) => list.map((each) => ({ ...each, path: 'x/prog_index.m3u8' }));
  // The groups "s" and "a" become "subs" and "audio". French is no longer the default, though its
  // line said so, because the writer gives that to English subtitles alone.
  expect(writeMasterPlaylist(variant, beside(master.subtitles), beside(master.audioTracks))).toBe(`#EXTM3U
#EXT-X-VERSION:3
#EXT-X-MEDIA:TYPE=SUBTITLES,GROUP-ID="subs",NAME="Français, complet",DEFAULT=NO,AUTOSELECT=YES,FORCED=NO,LANGUAGE="fr",URI="x/prog_index.m3u8"
#EXT-X-MEDIA:TYPE=AUDIO,GROUP-ID="audio",NAME="English",DEFAULT=YES,AUTOSELECT=YES,LANGUAGE="en",URI="x/prog_index.m3u8"
#EXT-X-STREAM-INF:BANDWIDTH=900000,AUDIO="audio",SUBTITLES="subs"
video_segments.m3u8`);
  // The line break right behind the number shows that neither group is named when there is nothing
  // in it.
  expect(writeMasterPlaylist(variant, [], [])).toContain('\n#EXT-X-STREAM-INF:BANDWIDTH=900000\n');
});

// HD aims at 1,200,000. In the first row 1,000,000 and 1,400,000 are both 200,000 away and the
// earlier wins; the second row turns their order round, and so the result.
it.each([
  [[800_000, 1_000_000, 1_400_000], 'HD', 1_000_000],
  [[1_400_000, 1_000_000], 'HD', 1_400_000],
  [[1_000_000, 800_000], 'SD', 800_000],
  [[], 'HD', undefined],
])('of %j in %s it takes %s', (bandwidths, resolution, chosen) => {
  const variants = bandwidths.map((bandwidth) => ({ bandwidth, uri: '' }));
  expect(selectVariant(variants, resolution)?.bandwidth).toBe(chosen);
});

it('changes addresses alone in a playlist', () => {
  const text = `#EXTM3U\r
#EXT-X-MAP:URI="init.mp4?v=1",BYTERANGE="700@0"
#EXT-X-KEY:METHOD=AES-128,URI="key"

#EXTINF:4.0,
seg-1.m4s?v=2&q=7
#EXTINF:4.0,
#EXT-X-BYTERANGE:10
seg-2.m4s
`;
  // Only the map and the first piece change. The key's address, the byte ranges, the empty line
  // and the carriage return have to come through as they were.
  expect(rewriteMediaPlaylist(text, BASE)).toBe(
    text.replace('init.mp4?v=1', 'init_v_1.mp4').replace('seg-1.m4s?v=2&q=7', 'seg-1_v_2_q_7.m4s'),
  );
  // Only the line right behind "#EXTINF" is taken as an address, so the piece behind a byte range
  // is not listed.
  expect(parseMediaPlaylist(text, 'https://m/a').segments).toEqual([{ uri: 'https://m/seg-1.m4s?v=2&q=7' }]);
});

it('keeps one sound a language, the one that players start with', () => {
  const sound = (language: string, name: string, isMain: boolean) => ({
    language,
    name,
    groupId: '',
    uri: '',
    isDefault: isMain,
    isAutoselect: true,
  });
  // "main" stands second and still wins for English. French has no main sound, so its first one
  // stays.
  const list = [
    sound('en', 'plain', false),
    sound('en', 'main', true),
    sound('fr', 'first', false),
    sound('fr', 'second', false),
  ];
  expect(chooseAudio(list).map(({ name }) => name)).toEqual(['main', 'first']);
});
