/*
 * Checks `RequestEventSource` against a fake `XMLHttpRequest`, first alone and then inside the
 * GrowthBook client. Each test stubs the global before a source is made, then plays the server
 * through `receive`; the clean-up puts real timers and globals back.
 */
import { GrowthBook, setPolyfills } from '@growthbook/growthbook-react';
import { afterEach, expect, it, vi } from 'vitest';
import { RequestEventSource } from './requestEventSource';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** A request whose answer arrives in pieces. */
function stubRequest() {
  const request = {
    readyState: 1,
    status: 0,
    responseText: '',
    // The source's constructor puts its own handler here, and `receive` calls that one.
    onprogress: () => {},
    open: vi.fn(),
    setRequestHeader: vi.fn(),
    send: vi.fn(),
    abort: vi.fn(),
    receive(text: string, readyState = 3) {
      // The text accumulates as in a real request, so the source has to remember how much it has
      // already taken.
      Object.assign(this, { status: 200, readyState, responseText: this.responseText + text });
      this.onprogress();
    },
  };
  vi.stubGlobal(
    'XMLHttpRequest',
    class {
      /**
       * A constructor that returns an object makes `new` yield it, so the test and the source hold
       * the same request.
       */
      constructor() {
        // biome-ignore lint/correctness/noConstructorReturn: the one request that the test plays.
        return request;
      }
    },
  );
  return request;
}

it('tells each event once, however its text is cut, and reports a lost connection after a pause', () => {
  vi.useFakeTimers();
  const request = stubRequest();
  const source = new RequestEventSource('https://flags.vyk.example/sub/1');
  const heard: string[] = [];
  source.onopen = () => heard.push('open');
  source.onerror = () => heard.push('lost');
  source.addEventListener('features', ({ data }) => heard.push(data));
  request.receive(': hello\n\nevent: feat');
  // This ends in a single line break, so the event is still open; the greeting before it was
  // complete but carried no data, so nothing has been heard, not even "open".
  request.receive('ures\ndata: {"a":1,\ndata: "b":2}\n');
  expect(heard).toEqual([]);
  request.receive('\nevent: other\ndata: x\n\n');
  // State 4 ends the request and starts the pause of 3,000 ms, so "lost" is not yet in the list
  // below.
  request.receive('', 4);
  expect(heard).toEqual(['open', '{"a":1,\n"b":2}']);
  vi.advanceTimersByTime(3_000);
  expect(heard.at(-1)).toBe('lost');
  expect(source.readyState).toBe(2);
});

it('a closed one is silent', () => {
  vi.useFakeTimers();
  const request = stubRequest();
  const source = new RequestEventSource('https://flags.vyk.example/sub/1');
  source.onerror = vi.fn();
  source.close();
  // After `close` the end of the request must not start the pause; running all timers would bring
  // a late error to light.
  request.receive('', 4);
  vi.runAllTimers();
  expect(request.abort).toHaveBeenCalledOnce();
  expect(source.onerror).not.toHaveBeenCalled();
});

it('brings a flag that changes while the app runs', async () => {
  const request = stubRequest();
  const answer = { status: 200, features: { news: { defaultValue: false } } };
  // The client streams only from a host that announces it with this header.
  const headers = { 'x-sse-support': 'enabled' };
  setPolyfills({ EventSource: RequestEventSource, fetch: async () => Response.json(answer, { headers }) });
  const flags = new GrowthBook({ apiHost: 'https://flags.vyk.example', clientKey: 'key' });
  await flags.init({ streaming: true });
  expect(flags.isOn('news')).toBe(false);
  request.receive('event: features\ndata: {"features":{"news":{"defaultValue":true}}}\n\n');
  await vi.waitFor(() => expect(flags.isOn('news')).toBe(true));
  flags.destroy();
});
