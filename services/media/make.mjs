// Makes everything under files/ anew: node services/media/make.mjs
// Needs espeak-ng and ffmpeg (with libx264 and libmp3lame) from the system's packages.
import { execFileSync, spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { drawFrame } from './scene.mjs';

const VOICES = {
  en: ['-v', 'en-gb-x-rp+f2', '-s', '142', '-p', '42'],
  fr: ['-v', 'fr-fr+f2', '-s', '150', '-p', '42'],
  es: ['-v', 'es+f2', '-s', '150', '-p', '42'],
  de: ['-v', 'de+f2', '-s', '150', '-p', '42'],
};
/**
 * `speak` does not convert the rate, so `mix` and `wav` must count in the same one.
 */
const RATE = 22050; // what espeak-ng speaks in
const FPS = 24;
const WIDTH = 960;
const HEIGHT = 540;
const SEGMENT_SEC = 6;
const LEAD_SEC = 1.2;
const PAUSE_SEC = 0.55;
const TAIL_SEC = 2;

const here = fileURLToPath(new URL('.', import.meta.url));
const files = join(here, 'files');
const work = mkdtempSync(join(tmpdir(), 'clip-'));
const texts = JSON.parse(readFileSync(join(here, 'texts.json'), 'utf8'));
const ffmpeg = (...args) =>
  execFileSync('ffmpeg', ['-hide_banner', '-loglevel', 'error', '-y', ...args.map(String)], { stdio: 'inherit' });

rmSync(files, { recursive: true, force: true });
for (const folder of ['hls', 'mp4', 'podcast']) mkdirSync(join(files, folder), { recursive: true });

/**
 * The order of the steps matters from here on: `timeline` measures `spoken`, and `mix` and `film`
 * need the `cues` and `durationSec` that it returns.
 */
const spoken = Object.fromEntries(
  Object.keys(VOICES).map((voice) => [voice, texts[voice].map((line) => speak(voice, line))]),
);
const { cues, durationSec } = timeline();
for (const voice of Object.keys(VOICES)) writeFileSync(join(work, `${voice}.wav`), wav(mix(spoken[voice])));
const picture = join(work, 'picture.mp4');
await film(picture);

// The same picture is copied under each voice. The playlists stay in the work folder, as only the
// segment lengths are read from the English one.
for (const voice of Object.keys(VOICES)) {
  const folder = join(files, 'hls', voice);
  mkdirSync(folder);
  ffmpeg(
    '-i',
    picture,
    '-i',
    join(work, `${voice}.wav`),
    '-c:v',
    'copy',
    '-c:a',
    'aac',
    '-b:a',
    '48k',
    '-ar',
    44100,
    '-t',
    durationSec,
    '-f',
    'hls',
    '-hls_time',
    SEGMENT_SEC,
    '-hls_list_size',
    0,
    '-hls_segment_type',
    'mpegts',
    '-hls_segment_filename',
    join(folder, '%d.m2ts'),
    join(work, `${voice}.m3u8`),
  );
}
const english = join(work, 'en.wav');
ffmpeg(
  '-i',
  picture,
  '-i',
  english,
  '-c:v',
  'copy',
  '-c:a',
  'aac',
  '-b:a',
  '64k',
  '-ar',
  44100,
  '-t',
  durationSec,
  '-movflags',
  '+faststart',
  join(files, 'mp4/1200k.mp4'),
);
// The small rendition is encoded anew: 960x540 becomes 480x270, where `-2` keeps the proportions
// and an even height.
ffmpeg(
  '-i',
  picture,
  '-i',
  english,
  '-vf',
  'scale=480:-2',
  '-c:v',
  'libx264',
  '-preset',
  'veryslow',
  '-crf',
  27,
  '-g',
  72,
  '-c:a',
  'aac',
  '-b:a',
  '40k',
  '-ar',
  44100,
  '-t',
  durationSec,
  '-movflags',
  '+faststart',
  join(files, 'mp4/180k.mp4'),
);
const podcast = join(files, 'podcast/episode.mp3');
// With no Xing frame and no ID3 tag the file begins with a sound frame, which `trimToFrames`
// expects at byte 0. Without a bit reservoir no frame borrows data from earlier ones.
ffmpeg(
  '-i',
  english,
  '-c:a',
  'libmp3lame',
  '-b:a',
  '56k',
  '-ar',
  44100,
  '-write_xing',
  0,
  '-id3v2_version',
  0,
  '-map_metadata',
  -1,
  '-reservoir',
  0,
  podcast,
);
// Must come before `clip.json` is written, which records the trimmed size and derives the
// episode's duration from it.
trimToFrames(podcast);

/**
 * Sorted as numbers, since as text `10.m2ts` would come before `2.m2ts` and the names would no
 * longer match `lengths` by index.
 */
const names = readdirSync(join(files, 'hls/en')).sort((a, b) => Number.parseInt(a, 10) - Number.parseInt(b, 10));
const lengths = [...readFileSync(join(work, 'en.m3u8'), 'utf8').matchAll(/#EXTINF:([\d.]+)/g)].map((match) =>
  Number(match[1]),
);
const bytes = names.reduce((sum, name) => sum + statSync(join(files, 'hls/en', name)).size, 0);
writeFileSync(
  join(files, 'clip.json'),
  `${JSON.stringify(
    {
      durationSec,
      segments: names.map((file, index) => ({ file, durationSec: lengths[index] })),
      width: WIDTH,
      height: HEIGHT,
      bitsPerSecond: Math.round((bytes * 8) / durationSec),
      codecs: 'avc1.4d401f,mp4a.40.2',
      cues,
      renditions: { '1200k': 'mp4/1200k.mp4', '180k': 'mp4/180k.mp4' },
      podcast: {
        file: 'podcast/episode.mp3',
        bytes: statSync(podcast).size,
        durationSec: (statSync(podcast).size * 8) / 56000,
      },
    },
    null,
    2,
  )}\n`,
);
rmSync(work, { recursive: true, force: true });

/** The samples of one sentence, without the silence around it. */
function speak(voice, line) {
  const file = join(work, 'line.wav');
  execFileSync('espeak-ng', [...VOICES[voice], '-w', file, line]);
  const data = readFileSync(file);
  // Skips the 44 bytes of the WAV header and scales 16-bit samples to between -1 and 1.
  const samples = Float32Array.from(
    new Int16Array(data.buffer, data.byteOffset + 44, (data.length - 44) >> 1),
    (s) => s / 32768,
  );
  const loud = (sample) => Math.abs(sample) > 0.01;
  // The end of `slice` is exclusive, hence the 1. If no sample is loud, this is `slice(-1, 0)`,
  // which is empty.
  return samples.slice(samples.findIndex(loud), samples.findLastIndex(loud) + 1);
}

/** Every sentence starts when the slowest voice has ended the one before. */
function timeline() {
  let at = LEAD_SEC;
  const cues = texts.en.map((_, index) => {
    const longest = Math.max(...Object.values(spoken).map((lines) => lines[index].length / RATE));
    // A longest sentence of 3 seconds gives a first cue from 1200 to 4450 ms; the next starts at
    // 4750, so 300 ms stay free between them.
    const cue = { startMs: Math.round(at * 1000), endMs: Math.round((at + longest + 0.25) * 1000) };
    at += longest + PAUSE_SEC;
    return cue;
  });
  // Rounds up to whole segments: 41 seconds of speech and pauses plus the tail make 43, which
  // becomes 48.
  return { cues, durationSec: Math.ceil((at + TAIL_SEC) / SEGMENT_SEC) * SEGMENT_SEC };
}

/** The voice over a quiet chord that wanders and comes back, so that a repeat is no break. */
function mix(lines) {
  const total = durationSec * RATE;
  const sound = new Float32Array(total);
  const chords = [
    [130.81, 196, 246.94, 329.63],
    [110, 164.81, 261.63, 329.63],
    [87.31, 174.61, 261.63, 349.23],
    [98, 146.83, 246.94, 392],
  ];
  const part = total / chords.length;
  for (const [number, chord] of chords.entries()) {
    for (const tone of chord) {
      // A chord lasts half a part longer than its share, so it fades out under the next one. In 48
      // seconds the last starts at 36 and would end at 54; the modulo puts those 6 seconds at the
      // beginning, which closes the loop.
      for (let i = 0; i < part * 1.5; i++) {
        // Zero at both ends of the chord, so it enters and leaves without a click.
        const swell = Math.sin((Math.PI * i) / (part * 1.5)) ** 2;
        sound[Math.floor(number * part + i) % total] += 0.011 * swell * Math.sin((2 * Math.PI * tone * i) / RATE);
      }
    }
  }
  for (const [index, line] of lines.entries()) {
    const start = Math.round((cues[index].startMs / 1000) * RATE);
    // Two soft echoes stand for a hall; the plain voice sounds like a telephone.
    for (const [delaySec, gain] of [
      [0, 0.85],
      [0.031, 0.16],
      [0.073, 0.09],
    ]) {
      // The echoes are added on top of the plain voice, so the gains sum to 1.1 and can pass full
      // scale; `wav` clamps that.
      const from = start + Math.round(delaySec * RATE);
      for (let i = 0; i < line.length; i++) sound[from + i] += gain * line[i];
    }
  }
  return sound;
}

function wav(sound) {
  // A 44-byte header, then one channel of 16-bit samples, two bytes each.
  const data = Buffer.alloc(44 + sound.length * 2);
  data.write('RIFF', 0);
  data.writeUInt32LE(36 + sound.length * 2, 4);
  data.write('WAVEfmt ', 8);
  data.writeUInt32LE(16, 16);
  data.writeUInt16LE(1, 20);
  data.writeUInt16LE(1, 22);
  data.writeUInt32LE(RATE, 24);
  data.writeUInt32LE(RATE * 2, 28);
  data.writeUInt16LE(2, 32);
  data.writeUInt16LE(16, 34);
  data.write('data', 36);
  data.writeUInt32LE(sound.length * 2, 40);
  sound.forEach((sample, i) => {
    // `writeInt16LE` throws on values out of range, so the sample is clamped first: 1.1 would give
    // 36044, above 32767.
    data.writeInt16LE(Math.round(Math.max(-1, Math.min(1, sample)) * 32767), 44 + i * 2);
  });
  return data;
}

async function film(file) {
  // Raw frames go in through stdin. A key frame every 72 frames, 3 seconds at 24 per second, with
  // none added at scene cuts, puts one on each 6-second border, where the copied video can be
  // split into segments.
  const encoder = spawn(
    'ffmpeg',
    [
      '-hide_banner',
      '-loglevel',
      'error',
      '-y',
      '-f',
      'rawvideo',
      '-pix_fmt',
      'rgb24',
      '-s',
      `${WIDTH}x${HEIGHT}`,
      '-r',
      FPS,
      '-i',
      '-',
      '-c:v',
      'libx264',
      '-profile:v',
      'main',
      '-pix_fmt',
      'yuv420p',
      '-preset',
      'slow',
      '-crf',
      25,
      '-maxrate',
      '260k',
      '-bufsize',
      '800k',
      '-g',
      FPS * 3,
      '-keyint_min',
      FPS * 3,
      '-sc_threshold',
      0,
      file,
    ].map(String),
    { stdio: ['pipe', 'inherit', 'inherit'] },
  );
  const frames = durationSec * FPS;
  for (let frame = 0; frame < frames; frame++) {
    const pixels = drawFrame(WIDTH, HEIGHT, frame / frames, durationSec);
    // A frame takes 960 × 540 × 3 bytes, about 1.5 MB, so waiting for `drain` keeps them from
    // piling up in memory.
    if (!encoder.stdin.write(pixels)) await once(encoder.stdin, 'drain');
  }
  encoder.stdin.end();
  // ffmpeg finishes the file only after its input ends, and the later steps read that file.
  await once(encoder, 'close');
}

/** Cuts whatever follows the last whole frame, so that copies can follow each other. */
function trimToFrames(file) {
  const data = readFileSync(file);
  let at = 0;
  // A frame starts with eleven set bits: 0xff and the top three of the next byte. The loop stops
  // at anything else.
  while (at + 4 <= data.length && data[at] === 0xff && (data[at + 1] & 0xe0) === 0xe0) {
    const padding = (data[at + 2] >> 1) & 1;
    // 144 × 56000 / 44100 is 182.86, so a frame takes 182 bytes, or 183 when its padding bit is
    // set. Both numbers must match the bit rate and sample rate given to ffmpeg for the episode.
    const size = Math.floor((144 * 56000) / 44100) + padding;
    if (at + size > data.length) break;
    at += size;
  }
  writeFileSync(file, data.subarray(0, at));
}
