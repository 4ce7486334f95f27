/*
 * Follows a link from the tap to the place it opens. The first tables call the helpers directly:
 * unwrapping tracked links, telling which links belong to the app, and reading talks and podcast
 * episodes out of them. The last block drives processPendingEvent with navigation, browser,
 * network and database replaced by spies, on a fake clock. There a single variable holds the link
 * that waits, and a small loop hands it back second by second. Spies made outside the tests last
 * for the whole file and only have their calls cleared, so a test that changes the shared runtime
 * store or spies on http has to put them back.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { forgetBeforeSignIn, rememberBeforeSignIn } from '@/account/flows/beforeSignIn';
import { Analytics } from '@/analytics/Analytics';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { NavigationService, navigationRef } from '@/core/navigation/NavigationService';
import { useRuntimeStore } from '@/core/stores/runtimeStore';
import * as databaseFront from '@/data/database/front';
import * as fetching from '@/data/queries/fetchAndPersistVideo';
import { http } from '@/platform/http';
import { links } from '@/platform/links';
import { processPendingEvent } from './openLink';
import type { PendingDeepLinkEvent } from './pendingLink';
import { isMagellanPodcastUrl, readOpenGraph, resolveMagellanPodcastLink } from './podcastLinks';
import { getInfoFromDeeplinkUrl, isAppRoutableUrl, reportedParams, talkNumberOf } from './talkLinks';
import { decodeSailthruUrl, redactLinkForLog, requestTrackedLink } from './trackedLinks';

/**
 * Silenced and counted: several tests check that a failure is logged exactly once, or not at all.
 */
const logError = vi.spyOn(ErrorTracker, 'logError').mockReturnValue();
/**
 * Wraps from the inside out. With times = 2 the destination is encoded into one link, and that
 * whole link is encoded again into the next, so the decoder has to peel off one layer per round.
 */
const wrap = (destination: string, times = 1): string =>
  times === 0
    ? destination
    : `https://links.vyk.example/click/spring/${Buffer.from(wrap(destination, times - 1)).toString('base64url')}`;
const TALK = 'https://www.vyk.example/talks/rivers_remember';

// Forgets the recorded calls but keeps the mocked behaviour, so logError stays silent in every
// test.
beforeEach(() => void vi.clearAllMocks());

describe('tracked links', () => {
  // Five layers are the limit, and the sixth makes the result null. The row with blanks puts an
  // escaped line break inside the word "click" and an escaped space after it, and the link must
  // still be recognised.
  it.each([
    ['a plain link stays as it is', TALK, TALK],
    ['five levels are unwrapped', wrap(TALK, 5), TALK],
    ['six are not', wrap(TALK, 6), null],
    ['the other kind, with further steps', `${wrap(TALK).replace('/click/', '/external/')}/more`, TALK],
    ['blanks and escapes of a mail program', wrap(TALK).replace('/click/', '/cli%0Ack/%20'), TALK],
    ['another word', wrap(TALK).replace('/click/', '/open/'), null],
    ['no destination', 'https://links.vyk.example/click/spring', null],
    ['a destination without a scheme', wrap('vyk.example/talks/1'), null],
    ['a broken escape', 'https://links.vyk.example/click/spring/%E0%A4%A', null],
  ])('%s', (_, link, destination) => {
    expect(decodeSailthruUrl(link)).toBe(destination);
    // A null result goes with exactly one log entry. A plain link that needs no unwrapping is no
    // failure and logs nothing.
    expect(logError).toHaveBeenCalledTimes(destination === null ? 1 : 0);
  });

  it('the log sees neither the destination nor the query', () => {
    // For a tracked link the path is cut before the encoded part, since that part is the
    // destination in readable disguise. An ordinary link keeps its path and loses only the query.
    expect(redactLinkForLog(wrap(TALK))).toBe('links.vyk.example/click/spring');
    expect(redactLinkForLog(`${TALK}?email=a@b.example`)).toBe('www.vyk.example/talks/rivers_remember');
    expect(redactLinkForLog('nonsense')).toBeNull();
  });

  it('a click that can not be counted is told of without its destination', async () => {
    // The failure message contains the full link on purpose; the test would prove nothing if there
    // were no destination to leak into the log.
    const message = `Cancelled: GET ${wrap(TALK)}`;
    const request = vi.spyOn(http, 'request').mockResolvedValue({ ok: false, reason: 'cancelled', message });
    requestTrackedLink(wrap(TALK));
    // requestTrackedLink is not awaited here, so the test polls until the failure has reached the
    // log.
    await vi.waitFor(() => expect(logError).toHaveBeenCalledOnce());
    const [error, context] = logError.mock.calls[0] ?? [];
    // base64url has no slash in its alphabet, so the last piece of the split is the whole encoded
    // destination. Both the error's text and its context are searched for it.
    expect(`${error} ${JSON.stringify(context)}`).not.toContain(wrap(TALK).split('/').at(-1));
    // Clearing the mocks between tests would leave this answer in place, so the real request is
    // put back by hand.
    request.mockRestore();
  });
});

// The host decides, not where the name appears: before an @ it is only user info, in a path it is
// only text, and in front of evil.test it is only a subdomain. Upper and lower case don't matter,
// and the web address of the talks list without a talk doesn't count.
it.each([
  ['vyk://MyLibrary', true],
  ['http://VYK.example/Talks/1', true],
  ['https://www.vyk.example/talks', false],
  ['https://www.vyk.example@evil.test/talks/1', false],
  ['https://evil.test/@www.vyk.example/talks/1', false],
  ['https://www.vyk.example.evil.test/talks/1', false],
  ['javascript:alert(1)//vyk://', false],
])('%s is for the app: %s', (link, isForApp) => {
  expect(isAppRoutableUrl(link)).toBe(isForApp);
});

it('a talk link names its talk, and gives the page no switch of its own', () => {
  // Holds three switches for the page, a parameter given twice, and two values that the page may
  // get but reports may not.
  const query = '?forceTheme=x&startPlaying=1&replace=1&utm_source=mail&utm_source=web&token=t&$device_id=d';
  const { talkIdentifier, searchParams } = getInfoFromDeeplinkUrl(`${TALK}/more${query}`);
  expect(talkIdentifier).toBe('rivers_remember');
  // The switches are gone, and of the two utm_source values the first one wins.
  expect(searchParams).toEqual({ utm_source: 'mail', token: 't', $device_id: 'd' });
  // A narrower choice than what the page receives: token and $device_id stay out of the analytics.
  expect(reportedParams(searchParams)).toEqual({ utm_source: 'mail' });
  const identifier = (link: string) => getInfoFromDeeplinkUrl(link).talkIdentifier;
  // In a link of the app's own scheme the identifier ends at the first hyphen.
  expect(identifier('vyk://talks/how-rivers')).toBe('how');
  // Two reserved words and a slug that was never filled in (the escapes are square brackets).
  // findTalk takes INVALID as nothing to open, so there is no retry either.
  expect(
    ['/browse', '/membership', '/%5Bslug%5D'].map((end) => identifier(`https://www.vyk.example/talks${end}`)),
  ).toEqual(Array(3).fill('INVALID'));
});

// Leading zeros are dropped, and digits in a campaign name or after # don't count when the path
// has the number. Zero and undefined differ in effect: findTarget sends a number, even 0, to
// numberedTalk, and undefined to findTalk.
it.each([
  ['vyk://videos/how-rivers-00123', 123],
  ['vyk://videos/how-rivers-123?utm_campaign=spring-2024#a-7', 123],
  ['vyk://videos?name=rivers-123', 123],
  ['vyk://videos/rivers-', 0],
  ['vyk://videos/rivers', undefined],
])('%s is talk %s', (link, number) => {
  expect(talkNumberOf(link)).toBe(number);
});

describe('podcast links', () => {
  // Only https on the default port, without user info and with a single plain code, is a listen
  // link; case, one closing slash, query and fragment are tolerated. The hosts "constructor" and
  // "__proto__" are names that every plain object inherits, so a lookup table keyed by host must
  // not find them.
  it.each([
    ['https://listen.vyk.example/Listen_Links/Ab3/?x=1#y', true],
    ['https://pod.vyk.example:443/Ab3', true],
    ['http://pod.vyk.example/Ab3', false],
    ['https://me@pod.vyk.example/Ab3', false],
    ['https://pod.vyk.example:8443/Ab3', false],
    ['https://pod.vyk.example/Ab-3', false],
    ['https://pod.vyk.example/Ab3//', false],
    ['https://pod.vyk.example\\Ab3', false],
    ['https://constructor/Ab3', false],
    ['https://__proto__/Ab3', false],
    [undefined, false],
  ])('%s: %s', (link, isListenLink) => {
    expect(isMagellanPodcastUrl(link)).toBe(isListenLink);
  });

  // Upper-case tag, single quotes and content before property, so the reader can't rely on one
  // spelling or order.
  const meta = (property: string, content: string) => `<META content='${content}' property="og:${property}">`;

  it('reads a landing page as a browser would, and fast whatever it holds', () => {
    // The titles in the comment and in the script must be ignored, and the script ends in spite of
    // the blank in its closing tag. The two og:type tags contradict each other, which gives null
    // and not one of the values.
    const hidden = `<!-- ${meta('title', 'a')} --><script>"${meta('title', 'b')}"</script >${meta('type', '1')}${meta('type', '2')}`;
    // The last comment is never closed and therefore hides nothing: the description after it is
    // still read. It is trimmed at the ends, but its inner double blank stays.
    const page = `<script src="x"></script>${hidden}${meta('title', 'Q &amp; A &gt; "all"')}<!-- ${meta('description', 'Listen to  Us ')}`;
    expect(Object.fromEntries(readOpenGraph(page))).toEqual({
      'og:title': 'Q & A > "all"',
      'og:type': null,
      'og:description': 'Listen to  Us',
    });
    // Each piece opens something that it doesn't finish. A reader that searched to the end of the
    // text from every opening would take time that grows with the square of the length.
    for (const piece of ['<script ', '<meta ', '<meta "', `<meta a='`, '<!--', ' a=', '<meta a="<']) {
      // About two million characters each; repeat() drops the fraction when the length doesn't
      // divide evenly.
      const html = piece.repeat(2_000_000 / piece.length);
      // Measures processor time and not elapsed time, so other work on the machine counts little.
      // The value is in microseconds, so the limit below is one second.
      const start = process.cpuUsage();
      readOpenGraph(html);
      expect(process.cpuUsage(start).user / 1_000, piece).toBeLessThan(1_000);
    }
  });

  // Each row overrides part of a good answer with status 200. The podcast's title is what follows
  // "Listen to" in the description, and a lower-case "listen" is not accepted. A 404 and a 503 end
  // the same way, as http_error.
  it.each([
    [
      { text: meta('title', 'One') + meta('description', 'Listen to  Us') },
      { podcastTitle: 'Us', episodeTitle: 'One' },
    ],
    [{ text: meta('title', 'One') + meta('description', 'listen to Us') }, { fallbackReason: 'missing_metadata' }],
    [{ status: 404 }, { fallbackReason: 'http_error' }],
    [{ status: 503 }, { fallbackReason: 'http_error' }],
    [{ ok: false, reason: 'timeout' }, { fallbackReason: 'timeout' }],
    [{ ok: false, reason: 'tooLarge' }, { fallbackReason: 'response_too_large' }],
    [{ ok: false, reason: 'noNetwork' }, { fallbackReason: 'network_error' }],
  ])('an answer %o gives %o', async (answer, resolution) => {
    // The row is spread last so that it wins. { status: 404 } keeps ok: true, because ok says that
    // an answer arrived and not that it was a good one.
    const request = vi
      .spyOn(http, 'request')
      .mockResolvedValue({ ok: true, status: 200, text: '', ...answer } as never);
    expect(await resolveMagellanPodcastLink('https://pod.vyk.example/Ab3')).toEqual(resolution);
    // The short host is not asked itself: the code moves to the listen host's path with its case
    // kept.
    expect(request).toHaveBeenCalledWith(
      expect.objectContaining({ url: 'https://listen.vyk.example/listen_links/Ab3' }),
    );
    request.mockRestore();
  });
});

describe('on the way to a talk', () => {
  const isInside = vi.spyOn(NavigationService, 'isInside');
  const openTalk = vi.spyOn(NavigationService, 'navigateToVideo').mockReturnValue();
  const browser = vi.spyOn(links, 'openBrowser').mockResolvedValue(true);
  const fetchTalk = vi.spyOn(fetching, 'fetchAndPersistVideoFromApi');
  // Plays the app's single slot for a link that waits; null means that nothing is to be done.
  let waiting: PendingDeepLinkEvent | null = null;
  // Takes a value or an updater function, as a React state setter does. Retries use the updater
  // form, to see whether a newer link is waiting already.
  const setPending = (next: unknown) => {
    waiting = typeof next === 'function' ? next(waiting) : next;
  };
  /** Handles the link and each retry for so many seconds, as the app does; tells the seconds of the tries. */
  async function handle(url: string, seconds = 20): Promise<readonly number[]> {
    const tries: number[] = [];
    waiting = { url };
    // The slot is emptied before the event is handled, so whatever is in it afterwards was put
    // there by a retry. Each round then moves the clock on by one second, which is just the first
    // rest between tries: a retry planned in second 0 is taken up in second 1.
    for (let second = 0; second < seconds; second++) {
      const event: PendingDeepLinkEvent | null = waiting;
      waiting = null;
      if (event) {
        tries.push(second);
        await processPendingEvent(event, null, setPending as never);
      }
      await vi.advanceTimersByTimeAsync(1_000);
    }
    return tries;
  }

  beforeEach(() => {
    vi.useFakeTimers();
    // A database that finds nothing, so each lookup goes on to fetchTalk.
    vi.spyOn(databaseFront, 'getLiveStoreDatabase').mockResolvedValue({
      select: () => ({ from: () => ({ where: async () => [] }) }),
    } as never);
    isInside.mockReturnValue(true);
    fetchTalk.mockResolvedValue({ id: '7', slug: 'seven' } as never);
  });
  afterEach(() => void vi.useRealTimers());

  it('a service that is down is asked ten times, then more and more seldom, and nobody is called back after two minutes', async () => {
    fetchTalk.mockRejectedValue(new Error('busy'));
    const tries = await handle('https://vyk.example/talks/7', 600);
    // The tenth failure falls in second 9. From then on the rests grow, so the eleventh try comes
    // three seconds later, in second 12.
    expect(tries.slice(0, 11)).toEqual([0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 12]);
    expect(tries.length).toBeLessThan(20);
    expect(tries.at(-1)).toBeGreaterThan(80);
    // The age is checked when a rest ends: a retry more than two minutes after the first try is
    // dropped, although the loop runs for ten.
    expect(tries.at(-1)).toBeLessThanOrEqual(120);
    expect(openTalk).not.toHaveBeenCalled();
    // Reported at the tenth failure only, though the tries go on after it. The identifier 7
    // consists of digits, so it was looked up as an id.
    expect(logError).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ message: 'Failed to display' }), {
      context: expect.objectContaining({ failedCount: 10, talkIdentifier: '7', field: 'id' }),
    });
  });

  describe('tapped where it can not be had', () => {
    const path = vi.spyOn(NavigationService, 'getCurrentRoutePath');
    const openHome = vi.spyOn(NavigationService, 'navigateToHome').mockReturnValue();
    const stateListeners = new Set<() => void>();
    const show = (page: string) => {
      path.mockReturnValue(page);
      // Goes through a copy, because a watcher that sees its page left removes itself from the set
      // during the loop.
      for (const listener of [...stateListeners]) listener();
    };
    beforeEach(() => {
      vi.spyOn(navigationRef, 'addListener').mockImplementation(((_: string, listener: () => void) => {
        stateListeners.add(listener);
        return () => stateListeners.delete(listener);
      }) as never);
      // The bare path of the tabs, before any page is in them. A later path below it counts as
      // arriving and not as leaving.
      show('OnBoardedNav');
      useRuntimeStore.setState({ isConnected: false, appState: 'active' });
      vi.spyOn(http, 'request').mockResolvedValue({ ok: false, reason: 'noNetwork', message: '' });
      fetchTalk.mockRejectedValue(new Error('no network'));
    });
    // The runtime store is shared by the whole file, so the tests that follow need it connected
    // again.
    afterEach(() => {
      vi.mocked(http.request).mockRestore();
      useRuntimeStore.setState({ isConnected: true, appState: 'active' });
    });
    /** The network is back, and with it the service; whoever has the phone in a pocket sees it later. */
    async function endGap(): Promise<void> {
      // The network alone must not wake the link while the app is in the background; hence the
      // slot is still empty on the next line.
      useRuntimeStore.setState({ isConnected: true, appState: 'background' });
      expect(waiting).toBeNull();
      fetchTalk.mockResolvedValue({ id: '7', slug: 'seven' } as never);
      // The store's subscription fills the slot within this very call, with no timer involved, so
      // it can be read right after.
      useRuntimeStore.setState({ appState: 'active' });
      const event = waiting as PendingDeepLinkEvent | null;
      if (event) await processPendingEvent(event, null, setPending as never);
    }

    // The web link waits where the user is. The numbered link goes home first and is then looked
    // for again under its talk id, with a new watch on the page.
    it.each([
      ['https://vyk.example/talks/7', 0],
      ['vyk://videos/seven-7', 1],
    ])('%s opens at once with the return to the app; home meanwhile: %s', async (url, homes) => {
      expect(await handle(url)).toEqual([0]); // nobody asks as long as there is no network
      show('OnBoardedNav/HomeStack/HomeScreen');
      expect(openHome).toHaveBeenCalledTimes(homes);
      await endGap();
      expect(openTalk).toHaveBeenCalledExactlyOnceWith('7', { sourceContext: 'deeplink' });
    });

    it('nothing opens once two minutes have passed on the clock, or the page was left, also for a moment', async () => {
      // Handles a link without a network, lets something happen, ends the gap, and then takes the
      // network away again for the next round.
      const later = async (url: string, pass: () => void) => {
        await handle(url);
        pass();
        await endGap();
        useRuntimeStore.setState({ isConnected: false });
        fetchTalk.mockRejectedValue(new Error('no network'));
      };
      for (const url of ['https://vyk.example/talks/7', 'vyk://videos/seven-7', 'https://pod.vyk.example/Ab3']) {
        // Moves the clock without firing any timer. With the 20 seconds spent in handle the link
        // is then 140 seconds old, past the limit of 120.
        await later(url, () => vi.setSystemTime(Date.now() + 120_000)); // in a pocket, where timers rest
        // Ends on the page where it began, which must not help: a watch that has once seen the
        // page left stays that way.
        await later(url, () => {
          show('OnBoardedNav/HomeStack/HomeScreen');
          show('OnBoardedNav/PodcastsStack/PodcastListScreen');
          show('OnBoardedNav/HomeStack/HomeScreen');
        });
      }
      expect(openTalk).not.toHaveBeenCalled();
      expect(browser).not.toHaveBeenCalled();
    });
  });

  it('a shared episode whose page fails opens in the browser at once', async () => {
    // ok is true because an answer came; the status makes it a failure. The app is online, so the
    // browser is used without waiting.
    const answer = { ok: true, status: 503, text: '', headers: {}, setCookie: '', url: '' } as const;
    const listen = vi.spyOn(http, 'request').mockResolvedValue(answer);
    expect(await handle('https://pod.vyk.example/Ab3')).toEqual([0]);
    expect(browser).toHaveBeenCalledExactlyOnceWith('https://pod.vyk.example/Ab3');
    listen.mockRestore();
  });

  it('what was found waits for the tabs without being looked for again, and a newer link stays', async () => {
    isInside.mockReturnValue(false);
    // Runs on the fake clock. The tabs are missing in seconds 0 and 1 and there in second 2, hence
    // the three tries below.
    setTimeout(() => isInside.mockReturnValue(true), 1_500);
    useRuntimeStore.setState({ isConnected: false, appState: 'active' }); // what is on the phone needs no network
    const event = vi.spyOn(Analytics, 'logEvent');
    expect(await handle('https://vyk.example/talks/7?utm_source=mail')).toEqual([0, 1, 2]);
    // The retried event carries the target that was found, so the later tries skip the lookup, and
    // that is also why they go on without a network.
    expect(fetchTalk).toHaveBeenCalledTimes(1);
    expect(openTalk).toHaveBeenCalledExactlyOnceWith('7', { sourceContext: 'deeplink', utm_source: 'mail' });
    expect(event).toHaveBeenCalledWith('deeplink', { utm_source: 'mail', talk_id: '7', talk_slug: 'seven' });
    useRuntimeStore.setState({ isConnected: true });

    // The link to talk 7 is found but has to wait, and meanwhile talk 8 takes the slot. When the
    // rest is over, the older link must not push it out.
    isInside.mockReturnValue(false);
    await processPendingEvent({ url: 'vyk://talks/7' }, null, setPending as never);
    waiting = { url: 'vyk://talks/8' };
    await vi.advanceTimersByTimeAsync(1_000);
    expect(waiting).toEqual({ url: 'vyk://talks/8' });
  });

  it('a place of the app opens from the sign-in pages only once the tabs are there', async () => {
    isInside.mockReturnValue(false);
    const openLibrary = vi.spyOn(NavigationService, 'navigateToMyLibrary').mockReturnValue();
    const state = vi.spyOn(NavigationService, 'getState');
    const showPages = (...names: string[]) =>
      state.mockReturnValue({ routes: names.map((name) => ({ name })) } as never);
    showPages('TopicsScreen');
    // An empty object is enough, since only the presence of a profile is tested.
    const profile = {};
    await processPendingEvent({ url: 'vyk://mylibrary' }, profile, setPending as never);
    expect(openLibrary).not.toHaveBeenCalled();
    // The tabs now lie below the sign-in page, but the sign-in can still be undone, so the link
    // goes on waiting until forgetBeforeSignIn.
    showPages('OnBoardedNav', 'SignUpNameScreen');
    rememberBeforeSignIn();
    await processPendingEvent({ url: 'vyk://mylibrary' }, profile, setPending as never);
    expect(openLibrary).not.toHaveBeenCalled();
    forgetBeforeSignIn();
    showPages('OnBoardedNav', 'SignInScreen');
    await processPendingEvent({ url: 'vyk://mylibrary' }, profile, setPending as never);
    expect(openLibrary).toHaveBeenCalledOnce();
    state.mockRestore();
  });

  // Only http and https reach the browser, and that holds for what a tracked link unwraps to as
  // well. The title is cut to 60 characters because one of the links is 100,000 long.
  it.each([
    ['https://evil.test/@www.vyk.example/talks/1', 1],
    ['javascript:alert(1)', 0],
    ['intent://x#Intent;end', 0],
    [wrap('file:///etc/passwd'), 0],
    [`vyk://${'a'.repeat(100_000)}`, 0],
    ['https://%', 0],
  ])('%.60s opens %s page of the browser and nothing in the app', async (url, pages) => {
    // Runs the full twenty seconds, so a retry that opened something late would be noticed too.
    await handle(url);
    expect(browser).toHaveBeenCalledTimes(pages);
    expect(openTalk).not.toHaveBeenCalled();
  });
});
