// A film as long as a talk, out of a short one: its samples follow each other again and again behind a longer index.

/** The whole file is `head`, then the bytes of `samples` over and over, `rounds` times. */
export interface LongMp4 {
  readonly head: Buffer;
  readonly samples: Buffer;
  readonly rounds: number;
}

interface Sample {
  readonly offset: number;
  readonly size: number;
  readonly duration: number;
  /** How much later than decoded it is shown. */
  readonly delay: number;
  readonly isKey: boolean;
}

interface Box {
  readonly type: string;
  /** Without its head. */
  readonly body: Buffer;
}

/** Boxes that hold nothing but boxes, and are kept as they are otherwise. */
const FOLDERS = ['trak', 'edts', 'mdia', 'minf'];
/** Where the length of the film stands in a box of version 0. */
const DURATION_AT: Readonly<Record<string, number>> = { mvhd: 16, tkhd: 20, mdhd: 16, elst: 8 };

/** `clip` must hold its index before its samples, and nothing behind them. */
export function longMp4(clip: Buffer, durationSec: number): LongMp4 {
  const boxes = boxesOf(clip);
  const moov = boxes.find((each) => each.type === 'moov');
  const samples = boxes.at(-1);
  if (!moov || samples?.type !== 'mdat') throw new Error('not an MP4 file that starts with its index');
  const length = samples.body.length;
  // The index grows in front of the samples and moves them; its size does not depend on how far.
  const plain = indexOf(moov, durationSec, { shift: 0, length });
  const index = indexOf(moov, durationSec, { shift: plain.body.length - moov.body.length, length });
  const mdat = Buffer.alloc(8);
  mdat.writeUInt32BE(8 + length * index.rounds);
  mdat.write('mdat', 4, 'latin1');
  const before = boxes.slice(0, -1).map(({ type, body }) => box(type, type === 'moov' ? index.body : body));
  return { head: Buffer.concat([...before, mdat]), samples: samples.body, rounds: index.rounds };
}

/** How far the samples moved, and how many bytes one round of them takes. */
interface Layout {
  readonly shift: number;
  readonly length: number;
}

function indexOf(moov: Box, durationSec: number, layout: Layout): { readonly body: Buffer; readonly rounds: number } {
  let rounds = 1;
  const movieScale = find(moov, 'mvhd').readUInt32BE(12);
  const rewrite = ({ type, body }: Box, trackScale: number): Buffer => {
    const scale = type === 'trak' ? find({ type, body }, 'mdia', 'mdhd').readUInt32BE(12) : trackScale;
    if (FOLDERS.includes(type)) return box(type, Buffer.concat(boxesOf(body).map((inner) => rewrite(inner, scale))));
    if (type === 'stbl') {
      const samples = repeat(samplesOf(body), Math.round(durationSec * scale), scale, layout);
      rounds = Math.max(rounds, samples.rounds);
      return box(type, sampleTable(body, samples.list));
    }
    const at = DURATION_AT[type];
    if (at === undefined) return box(type, body);
    const changed = Buffer.from(body);
    changed.writeUInt32BE(Math.round(durationSec * (type === 'mdhd' ? scale : movieScale)), at);
    return box(type, changed);
  };
  return { body: Buffer.concat(boxesOf(moov.body).map((inner) => rewrite(inner, movieScale))), rounds };
}

function repeat(clip: readonly Sample[], length: number, scale: number, layout: Layout) {
  const clipLength = Math.round(clip.reduce((sum, sample) => sum + sample.duration, 0) / scale) * scale;
  const list: Sample[] = [];
  let rounds = 0;
  // Sound comes in pieces that do not fit the clip's length; each round starts on time, or sound and picture part.
  for (let at = 0; at < length; rounds++) {
    const end = Math.min(length, (rounds + 1) * clipLength);
    for (const sample of clip) {
      if (at >= end) break;
      list.push({ ...sample, offset: sample.offset + layout.shift + rounds * layout.length });
      at += sample.duration;
    }
  }
  return { list, rounds };
}

function sampleTable(stbl: Buffer, samples: readonly Sample[]): Buffer {
  const keys = samples.flatMap((sample, index) => (sample.isKey ? [index + 1] : []));
  return Buffer.concat([
    box('stsd', find({ type: 'stbl', body: stbl }, 'stsd')),
    table('stts', runs(samples.map((sample) => sample.duration))),
    ...(keys.length < samples.length ? [table('stss', keys, 1)] : []),
    ...(samples.some((sample) => sample.delay) ? [table('ctts', runs(samples.map((sample) => sample.delay)))] : []),
    table('stsc', [1, 1, 1], 3),
    box('stsz', numbers([0, 0, samples.length, ...samples.map((sample) => sample.size)])),
    table(
      'stco',
      samples.map((sample) => sample.offset),
      1,
    ),
  ]);
}

function samplesOf(stbl: Buffer): readonly Sample[] {
  const read = (type: string) => {
    const body = boxesOf(stbl).find((each) => each.type === type)?.body;
    return body && Array.from({ length: body.length / 4 }, (_, index) => body.readUInt32BE(index * 4));
  };
  const unrolled = (list: readonly number[] = []) => {
    const values: number[] = [];
    for (let at = 2; at < list.length; at += 2) {
      for (let count = list[at] ?? 0; count > 0; count--) values.push(list[at + 1] ?? 0);
    }
    return values;
  };
  const sizes = read('stsz')?.slice(3) ?? [];
  const chunks = read('stco')?.slice(2) ?? [];
  const perChunk = read('stsc')?.slice(2) ?? [];
  const durations = unrolled(read('stts'));
  const delays = unrolled(read('ctts'));
  const keyList = read('stss')?.slice(2);
  const keys = keyList && new Set(keyList);
  const samples: Sample[] = [];
  let rule = 0;
  for (const [chunk, start] of chunks.entries()) {
    while ((perChunk[rule + 3] ?? Infinity) <= chunk + 1) rule += 3;
    for (let left = perChunk[rule + 1] ?? 0, offset = start; left > 0; left--) {
      const index = samples.length;
      const size = sizes[index] ?? 0;
      const isKey = keys?.has(index + 1) ?? true;
      samples.push({ offset, size, duration: durations[index] ?? 0, delay: delays[index] ?? 0, isKey });
      offset += size;
    }
  }
  return samples;
}

function boxesOf(data: Buffer): readonly Box[] {
  const boxes: Box[] = [];
  for (let at = 0; at < data.length; ) {
    const size = data.readUInt32BE(at);
    boxes.push({ type: data.toString('latin1', at + 4, at + 8), body: data.subarray(at + 8, at + size) });
    at += size;
  }
  return boxes;
}

function find(folder: Box, ...path: readonly string[]): Buffer {
  const found = path.reduce<Box | undefined>(
    (inside, type) => inside && boxesOf(inside.body).find((each) => each.type === type),
    folder,
  );
  if (!found) throw new Error(`the clip has no ${path.join('/')}`);
  return found.body;
}

function box(type: string, body: Buffer): Buffer {
  const head = Buffer.alloc(8);
  head.writeUInt32BE(body.length + 8);
  head.write(type, 4, 'latin1');
  return Buffer.concat([head, body]);
}

const table = (type: string, entries: readonly number[], width = 2) =>
  box(type, numbers([0, entries.length / width, ...entries]));

function numbers(list: readonly number[]): Buffer {
  const body = Buffer.alloc(list.length * 4);
  for (const [index, value] of list.entries()) body.writeUInt32BE(value, index * 4);
  return body;
}

/** Equal neighbours as a count and the value. */
function runs(values: readonly number[]): readonly number[] {
  const list: number[] = [];
  for (const value of values) {
    if (list.length > 0 && list.at(-1) === value) list[list.length - 2] = (list.at(-2) ?? 0) + 1;
    else list.push(1, value);
  }
  return list;
}
