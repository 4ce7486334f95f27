import { beforeEach, describe, expect, it, vi } from 'vitest';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { http } from '@/platform/http';
import type { HttpAnswer, HttpFailure } from '@/platform/http/types';
import { usePodcastInfoStore } from '../stores/progress';
import { useUserStore } from '../stores/user';
import { syncActivity } from './activity';
import { startHeartbeat, syncActivityNow } from './heartbeat';

const logError = vi.spyOn(ErrorTracker, 'logError').mockReturnValue();
const request = vi.spyOn(http, 'request');
const user = () => useUserStore.getState();

const DAY = 24 * 3_600_000;
const status = (code: number): HttpAnswer => ({
  ok: true,
  status: code,
  headers: {},
  setCookie: '',
  text: '{}',
  url: '',
});
const offline: HttpFailure = { ok: false, reason: 'noNetwork', message: '' };
const cut: HttpFailure = { ok: false, reason: 'unreachable', message: '' };
const answers = {
  refused: status(422),
  signedOut: status(401),
  tooMany: status(429),
  broken: status(500),
  page: { ...status(200), text: '<!doctype html><title>Back soon</title>' },
  gatewayPage: { ...status(404), headers: { 'content-type': 'text/html' }, text: '<h1>404 Not Found</h1>' },
  gatewayText: { ...status(404), text: '404 page not found' },
  gatewayJson: { ...status(404), text: '{"error":"no route"}' },
  fine: { ...status(200), text: 'ok' },
  offline,
  cut,
};

beforeEach(() => {
  useUserStore.setState(useUserStore.getInitialState(), true);
  usePodcastInfoStore.getState().reset();
  user().setTokens('token', 'cookie');
  request.mockReset().mockResolvedValue(answers.fine);
  startHeartbeat()();
  logError.mockClear();
});

describe('an upload', () => {
  it('carries everything pending once, with the token', async () => {
    void user().handleEngagement('1', 'like');
    void user().handleEngagement('1', 'like');
    usePodcastInfoStore.getState().progressSet('e', 0.425);
    await syncActivityNow();
    await syncActivityNow();
    expect(request).toHaveBeenCalledTimes(1);
    expect(request.mock.calls[0]?.[0]).toMatchObject({
      method: 'POST',
      url: expect.stringMatching(/\/api\/v3\/activity\/react_native_v1\.json$/),
      headers: { 'X-Access-Token': 'token', 'X-VYK-app-version': expect.any(String) },
      body: {
        json: {
          favorited: [
            { op: 'add', id: '1' },
            { op: 'remove', id: '1' },
          ],
          watched: [],
          queued: [],
          podcast_activities: [{ op: 'add', id: 'e', progress: 42.5 }],
        },
      },
    });
  });

  it('leaves what came since, and what belongs to whoever signed in since', async () => {
    void user().handleEngagement('1', 'like');
    const first = syncActivity();
    void user().handleEngagement('2', 'like');
    await first;
    expect(user().activity.favorited.map(({ id }) => id)).toEqual(['2']);
    const second = syncActivity();
    user().setTokens('other', 'cookie');
    await second;
    expect(user().activity.favorited).toHaveLength(1);
  });

  it('never overtakes the one before, so that the last word of a person is the last to arrive', async () => {
    const ends: (() => void)[] = [];
    request.mockImplementation(() => new Promise((resolve) => ends.push(() => resolve(answers.fine))));
    void user().handleEngagement('1', 'like');
    const first = syncActivity();
    void user().handleEngagement('1', 'like');
    const atSignOut = syncActivity();
    void user().handleEngagement('2', 'save');
    await vi.waitFor(() => expect(ends).toHaveLength(1));
    ends[0]?.();
    await first;
    await vi.waitFor(() => expect(ends).toHaveLength(2));
    ends[1]?.();
    await atSignOut;
    const bodies = request.mock.calls.map(([{ body }]) => body && 'json' in body && body.json);
    expect(bodies).toMatchObject([
      { favorited: [{ op: 'add', id: '1' }], queued: [] },
      { favorited: [{ op: 'remove', id: '1' }], queued: [{ op: 'add', id: '2' }] },
    ]);
  });

  it('waits for a sign-in', async () => {
    useUserStore.setState({ isAuthenticated: false, isAnonymous: true, accessToken: null });
    void user().handleEngagement('1', 'like');
    await syncActivityNow();
    expect(request).not.toHaveBeenCalled();
    expect(user().activity.favorited).toHaveLength(1);
  });
});

it('a month in which the service fails at one like for good, and now and then at all, loses nothing else', async () => {
  vi.useFakeTimers();
  const MINUTE = 60_000;
  const outage = (day: number, minute: number) => {
    if (minute >= 60) return undefined;
    if (day === 10) return [answers.gatewayPage, answers.gatewayText, answers.gatewayJson][Math.floor(minute / 20)];
    return day === 20 ? answers.cut : undefined;
  };
  let trouble: HttpAnswer | HttpFailure | undefined;
  let failedAt: number[] = [];
  const made = new Set<string>();
  const arrived = new Set<string>();
  const fail = (answer: HttpAnswer | HttpFailure) => {
    failedAt.push(Date.now());
    return answer;
  };
  request.mockImplementation(async ({ body }) => {
    if (trouble) return fail(trouble);
    const { favorited = [], queued = [] } = (body && 'json' in body ? body.json : {}) as Record<
      string,
      { id: string }[]
    >;
    if (favorited.some(({ id }) => id === 'unloved')) return fail(answers.broken);
    if (queued.some(({ id }) => id === 'unwanted')) return fail(answers.refused);
    for (const { id } of favorited) arrived.add(`like ${id}`);
    for (const { id } of queued) arrived.add(`save ${id}`);
    return answers.fine;
  });

  void user().handleEngagement('unloved', 'like');
  void user().handleEngagement('unwanted', 'save');
  for (let day = 1; day <= 30; day += 1) {
    const startedAt = Date.now();
    failedAt = [];
    // As the device gives back what the last run had left.
    useUserStore.setState({ activity: JSON.parse(JSON.stringify(user().activity)) });
    const stop = startHeartbeat();
    for (let minute = 0; minute < 80; minute += 1) {
      trouble = outage(day, minute);
      if (minute % 25 === 0) {
        for (const action of ['like', 'save']) {
          const id = `${action}d on day ${day} at ${minute}`;
          void user().handleEngagement(id, action);
          made.add(`${action} ${id}`);
        }
      }
      await vi.advanceTimersByTimeAsync(MINUTE);
      // Soon after an outage all is through.
      if (minute === 62) expect(user().activity).toMatchObject({ favorited: [{ id: 'unloved' }], queued: [] });
    }
    stop();
    const later = failedAt.filter((at) => at > startedAt + MINUTE);
    expect(later.length).toBeGreaterThan(60);
    for (const at of later) {
      expect(later.filter((other) => other >= at && other < at + MINUTE)).toHaveLength(1);
    }
    vi.setSystemTime(startedAt + DAY);
  }
  expect(arrived).toEqual(made);
  expect(user().activity).toMatchObject({ favorited: [{ id: 'unloved' }], queued: [] });
  vi.useRealTimers();
});

it.each([
  ['broken', ['bad']],
  ['gatewayJson', ['bad']],
  ['refused', []],
] as const)('half a minute is enough for the likes around one that meets "%s"', async (kind, left) => {
  vi.useFakeTimers();
  const arrived: string[] = [];
  request.mockImplementation(async ({ body }) => {
    const sent = JSON.stringify(body);
    if (sent.includes('bad')) return answers[kind];
    arrived.push(...(sent.match(/early|late/g) ?? []));
    return answers.fine;
  });
  for (const id of ['early', 'bad', 'late']) void user().handleEngagement(id, 'like');
  const stop = startHeartbeat();
  await vi.advanceTimersByTimeAsync(30_000);
  expect(arrived).toEqual(['late', 'early']);
  expect(user().activity.favorited.map(({ id }) => id)).toEqual(left);
  stop();
  vi.useRealTimers();
});

describe('failures', () => {
  const beat = async (...kinds: (keyof typeof answers)[]) => {
    for (const kind of kinds) {
      request.mockResolvedValueOnce(answers[kind]);
      await syncActivityNow();
    }
    return user().activity.favorited.length > 0;
  };
  const times = (count: number, kind: keyof typeof answers): (keyof typeof answers)[] => Array(count).fill(kind);

  it.each([
    ['three refusals', ['refused', 'refused', 'refused'], false, [3]],
    ['refusals with a dead zone between', ['refused', 'offline', 'refused', 'refused'], false, [3]],
    ['refusals broken by another failure', ['refused', 'refused', 'broken', 'refused'], true, [undefined]],
    ['an expired session', times(9, 'signedOut'), true, [undefined]],
    ['too many requests', times(9, 'tooMany'), true, [undefined]],
    ['a page in place of an answer', times(9, 'page'), true, [undefined]],
    ['no network for long', times(40, 'offline'), true, []],
  ] as const)('%s', async (_case, kinds, isKept, reportedAttempts) => {
    void user().handleEngagement('1', 'like');
    expect(await beat(...kinds)).toBe(isKept);
    const reports = logError.mock.calls.map(([, properties]) => properties) as { context: { attempts?: number } }[];
    expect(reports.map(({ context }) => context.attempts)).toEqual(reportedAttempts);
  });

  it('are waited out ever more calmly, for a day', async () => {
    vi.useFakeTimers();
    request.mockResolvedValue(answers.broken);
    const stop = startHeartbeat();
    for (let id = 1; id <= 5; id++) {
      void user().handleEngagement(`${id}`, 'like');
      void user().handleEngagement(`${id}`, 'save');
    }
    await vi.advanceTimersByTimeAsync(60_000);
    expect(request.mock.calls.length).toBeGreaterThan(10);
    request.mockClear();
    await vi.advanceTimersByTimeAsync(23 * 3_600_000);
    expect(request.mock.calls.length).toBeLessThanOrEqual(23 * 60);
    expect([user().activity.favorited.length, user().activity.queued.length]).toEqual([5, 5]);
    void user().handleEngagement('6', 'like');
    await vi.advanceTimersByTimeAsync(3_600_000 + 15 * 60_000); // one after the other
    expect(user().activity).toMatchObject({ favorited: [{ op: 'add', id: '6' }], queued: [] });
    stop();
    vi.useRealTimers();
  });

  it('give nothing up for a session that has ended, a phone that was seldom on, or a clock that was set back', async () => {
    vi.useFakeTimers();
    const stop = startHeartbeat();
    void user().handleEngagement('1', 'like');
    request.mockResolvedValue(answers.signedOut);
    await vi.advanceTimersByTimeAsync(2 * DAY);
    for (const answer of [answers.broken, answers.offline, answers.broken]) {
      request.mockResolvedValue(answer);
      await syncActivityNow();
      vi.setSystemTime(Date.now() + DAY);
    }
    expect(user().activity.favorited).toHaveLength(1);

    request.mockResolvedValue(answers.broken);
    await vi.advanceTimersByTimeAsync(2 * 60_000);
    vi.setSystemTime(Date.now() - 7 * DAY);
    request.mockClear().mockResolvedValue(answers.fine);
    await vi.advanceTimersByTimeAsync(5_000);
    expect(user().activity.favorited).toEqual([]);
    stop();
    vi.useRealTimers();
  });
});
