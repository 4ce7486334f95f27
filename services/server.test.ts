/*
 * Runs the server once for all tests and talks to it only over HTTP. Each test starts from a reset
 * through the control address, since they share one server while publishing changes, altering
 * profiles, ending an account and setting faults. The helper ask sends JSON and returns status,
 * headers and parsed value without failing on an error status, so refusals can be checked as
 * plainly as successes.
 */
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { type RunningServer, startServer } from './server';

let server: RunningServer;
let base = '';

beforeAll(async () => {
  // Port 0 leaves the choice to the system, so the real number is read back for base.
  server = await startServer({ port: 0, appFolder: 'dist/web' });
  base = `http://localhost:${server.port}`;
});
afterAll(() => server.close());
beforeEach(() => ask('POST', '/__control/reset'));

async function ask(method: string, path: string, body?: unknown, headers: Record<string, string> = {}) {
  const answer = await fetch(base + path, {
    method,
    headers: { 'content-type': 'application/json', ...headers },
    body: body === undefined ? undefined : JSON.stringify(body),
  });
  const text = await answer.text();
  const value = answer.headers.get('content-type')?.includes('json') ? JSON.parse(text) : text;
  return { status: answer.status, headers: answer.headers, value };
}
const get = async (path: string) => (await ask('GET', path)).value;

const TALK = '71052';
const CDN = '/~cdn.vyk.example/data/v2';
const DEVICES = '/~devices.vyk.example/api';

async function signIn(email = 'mara@vyk.example', password = 'harbour-lights') {
  const { status, value, headers } = await ask('POST', `${DEVICES}/v1/users/authorize/react_native_v1.json`, {
    email,
    password,
    rememberMe: true,
  });
  // Only the name=value part of each cookie is kept, as a Cookie header carries no attributes.
  const cookie = headers.getSetCookie().map((each) => each.split(';')[0]);
  return { status, account: value, token: { 'X-Access-Token': value.token }, cookie: cookie.join('; ') };
}

test('a taken port gives way to the next one', async () => {
  const other = await startServer({ port: server.port, appFolder: 'dist/web' });
  expect(other.port).toBeGreaterThan(server.port);
  await other.close();
});

test('a diff brings what is new since its cursor, and what was published word for word', async () => {
  const { timestamp, changes } = await get(`${CDN}/current_watermelon_sync_v1.json`);
  expect(changes.videos.created.length).toBeGreaterThan(3);
  expect(changes).not.toHaveProperty('translations');
  // The newest cursor has nothing after it: no changes, and the same timestamp back.
  expect(await get(`${CDN}/diff/watermelon_sync_v1/${timestamp}.json`)).toEqual({ changes: {}, timestamp });

  const [talk] = changes.videos.created;
  const french = changes.languages.created.find((each: { code: string }) => each.code === 'fr');
  // One publish holds two kinds of change, and they come out at different addresses: videos in the
  // common diff, translations in the diff of their language.
  const published = {
    videos: { updated: [{ id: talk.id, title: 'A new title' }], deleted: [] },
    translations: { created: [{ id: `${talk.id}-fr`, video_id: talk.id, language_id: french.id, title: 'Un titre' }] },
  };
  const version = (await ask('POST', '/__control/publish', { changes: published })).value.timestamp;
  const diff = await get(`${CDN}/diff/watermelon_sync_v1/${timestamp}.json`);
  // The diff repeats the update as published, with only id and title, while the full state below
  // carries the merged talk with its new updated_at.
  expect(diff).toEqual({ changes: { videos: published.videos }, timestamp: version });
  const now = await get(`${CDN}/current_watermelon_sync_v1.json`);
  const found = now.changes.videos.created.find((each: { id: string }) => each.id === talk.id);
  expect(found).toEqual({ ...talk, title: 'A new title', updated_at: version });
  const translations = await get(`${CDN}/translations/fr/diff/watermelon_sync_v1/${timestamp}.json`);
  expect(translations.changes.translations.created).toEqual(published.translations.created);

  // A cursor or language the server does not know is refused instead of answered with an empty
  // diff.
  expect((await ask('GET', `${CDN}/diff/watermelon_sync_v1/17.json`)).status).toBe(404);
  expect((await ask('GET', `${CDN}/translations/xx/current.json`)).status).toBe(404);
});

test('what someone did on their phone is in their next profile', async () => {
  const { account, token } = await signIn();
  const profile = `${DEVICES}/v1/profile/react_native_v1.json`;
  const [liked] = account.favorites;
  await ask(
    'POST',
    `${DEVICES}/v3/activity/react_native_v1.json`,
    {
      favorited: [{ op: 'remove', id: String(liked.id) }],
      watched: [{ op: 'add', id: '77' }],
      queued: [
        { op: 'add', id: '78' },
        { op: 'add', id: '79' },
        { op: 'remove', id: '78' },
      ],
      podcast_activities: [{ op: 'add', id: 'e1', progress: 42.5 }],
    },
    token,
  );
  const { value } = await ask('GET', profile, undefined, token);
  expect(value.favorites).toEqual(account.favorites.slice(1));
  // Ids are sent as strings and come back as numbers, with the latest watched first.
  expect(value.watched[0]).toEqual({ id: 77, type: 't' });
  // 78 was added and removed in one batch, so only 79 is left at the end of the queue.
  expect(value.queue).toEqual([...account.queue, { id: 79, type: 't' }]);
  expect(value.podcast_activities).toEqual([{ id: 'e1', progress: 42.5 }]);
  expect((await ask('GET', profile)).status).toBe(401);
});

test('nobody signs in with a wrong password, and only the owner ends an account', async () => {
  expect((await signIn('mara@vyk.example', 'wrong')).status).toBe(401);
  // Passing undefined brings in the default parameter, so this tries mara's password on another
  // account.
  expect((await signIn('june@vyk.example', undefined)).status).toBe(401);
  const mara = await signIn();
  const noor = await signIn('noor@vyk.example', 'paper-boats');
  const end = (token: Record<string, string>) =>
    ask('POST', `${DEVICES}/v1/users/${mara.account.id}/deactivate/react_native_v1.json`, {}, token);
  // The refused attempt must come first, since nobody can sign in to the account after the second.
  expect((await end(noor.token)).status).toBe(403);
  expect((await end(mara.token)).status).toBe(200);
  expect((await signIn()).status).toBe(401);
});

test('GraphQL answers for talks, transcripts and the one who asks, and refuses a wrong query', async () => {
  const query = (text: string, variables = {}, headers = {}) =>
    ask('POST', '/~graphql.vyk.example/graphql', { query: text, variables }, headers);
  const page = await query(
    `query newestVideos($first: Int, $after: String) {
      videos(first: $first, after: $after, language: "en", channel: ALL) {
        nodes { id hlsUrl orlemPlayerData type { name } speakers { nodes { firstname photoUrl } } }
        pageInfo { hasNextPage endCursor }
      }
    }`,
    { first: 2 },
  );
  const { nodes, pageInfo } = page.value.data.videos;
  expect(nodes).toHaveLength(2);
  expect(pageInfo).toEqual({ hasNextPage: true, endCursor: '2' });
  const { metadata } = JSON.parse(nodes[0].orlemPlayerData).resources.hls;
  // Addresses inside answers are absolute; replacing the scheme with /~ turns host and path into
  // an address on this server.
  const sidecar = await get(metadata.replace('https://', '/~'));
  const subtitles = await get(sidecar.subtitles[0].webvtt.replace('https://', '/~'));
  const transcript = await query(
    `query transcript($id: ID!, $language: String!) {
      translation(videoId: $id, language: $language) { paragraphs { cues { text time } } }
    }`,
    { id: nodes[0].id, language: sidecar.subtitles[0].code },
  );
  const [cue] = transcript.value.data.translation.paragraphs[0].cues;
  // The surrounding line breaks require the cue to stand as a whole line of its own in the
  // subtitles.
  expect(subtitles).toContain(`\n${cue.text}\n`);

  const watched = '{ viewer { watchedVideos(first: 1) { totalCount edges { node { id } } } } }';
  // Without a cookie the viewer is null, which is an answer and not an error.
  expect((await query(watched)).value).toEqual({ data: { viewer: null } });
  const { cookie, account } = await signIn();
  const { viewer } = (await query(watched, {}, { 'X-Cookie': cookie })).value.data;
  // The total covers the whole list although first: 1 returns a single edge.
  expect(viewer.watchedVideos.totalCount).toBe(account.watched.length);
  expect(viewer.watchedVideos.edges).toEqual([{ node: { id: String(account.watched[0].id) } }]);

  const wrong = await query('{ videos { nodes { headline } } }');
  expect([wrong.status, wrong.value.errors[0].message]).toEqual([400, expect.stringContaining('headline')]);
});

test('a stream lasts as long as its talk, in every language', async () => {
  const talk = await get(`${DEVICES}/v2/videos/${TALK}/react_native_v2.json`);
  for (const folder of ['', '/fr']) {
    const playlist = await get(`/~media.vyk.example/${TALK}${folder}/video.m3u8`);
    const lengths = [...playlist.matchAll(/#EXTINF:([\d.]+)/g)].map(([, length]) => Number(length));
    const total = lengths.reduce((sum, length) => sum + length, 0);
    expect(Math.abs(total - talk.duration)).toBeLessThanOrEqual(3);
  }
});

// Both ends of a range count, so 10-19 is ten bytes, and -7 means the last seven. A start beyond
// the end gives 416 with no body, and an unknown unit is ignored, giving the whole file with 200.
test.each([
  ['bytes=0-', 206, 'whole'],
  ['bytes=10-19', 206, 10],
  ['bytes=-7', 206, 7],
  ['bytes=999999999-', 416, 0],
  ['lines=1-2', 200, 'whole'],
])('a part of a file: %s', async (range, status, length) => {
  const path = `/~download.vyk.example/talks/${TALK}/180k.mp4`;
  const head = await fetch(base + path, { method: 'HEAD' });
  const size = Number(head.headers.get('content-length'));
  expect(size).toBeGreaterThan(100_000);
  const answer = await fetch(base + path, { headers: { range } });
  const body = await answer.arrayBuffer();
  expect([answer.status, body.byteLength]).toEqual([status, length === 'whole' ? size : length]);
});

test('no path leads out of the served folders', async () => {
  // fetch resolves dot segments itself, %2e included, so the last two paths arrive as
  // /package.json and /server.ts; the first keeps its %2f and arrives as written.
  for (const path of ['/..%2f..%2fpackage.json', '/%2e%2e/%2e%2e/package.json', '/handset.html/../../server.ts']) {
    expect((await ask('GET', path)).status).toBe(404);
  }
});

test('the rest of a file is for those who have its beginning; a line can be slow or break', async () => {
  const address = `${base}/~download.vyk.example/talks/${TALK}/180k.mp4`;
  const etag = (await fetch(address, { method: 'HEAD' })).headers.get('etag') ?? '';
  // With if-range the part is sent only if the file still has that version; otherwise the whole
  // file comes with 200.
  const rest = (version: string) => fetch(address, { headers: { range: 'bytes=-7', 'if-range': version } });
  expect(await Promise.all([rest(etag), rest('"older"')].map(async (answer) => (await answer).status))).toEqual([
    206, 200,
  ]);

  await ask('POST', '/__control/fault', { host: 'download', cutAfterBytes: 300_000 });
  // The head arrives before the cut, so fetch resolves and the break shows only while the body is
  // read.
  const answer = await fetch(address);
  const read = async () => {
    let size = 0;
    for await (const part of answer.body ?? []) size += part.length;
    return size;
  };
  await expect(read()).rejects.toThrow();
  await ask('POST', '/__control/fault', { host: 'www', bytesPerSec: 100 });
  // The helper returns after the whole body has been read, so the measured time includes the
  // slowed transfer; at 100 bytes a second, 100 ms carry about ten bytes.
  const begun = Date.now();
  await ask('GET', '/~www.vyk.example/nothing');
  expect(Date.now() - begun).toBeGreaterThan(100);
});
