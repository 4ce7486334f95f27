import { json, route } from '../http/service';

// Feature flags with one running experiment. A test that needs other values puts them in place of the answer with a
// fault on this host: `{host: 'flags', path: '/api/features', body: {status: 200, features: {…}}}`.

const FEATURES = {
  'vykApp-displayUpdatePopUp': { defaultValue: false },
  'vykApp-onboardWorkflowTest': { defaultValue: 'ACCOUNT-LAST' },
  'vykApp-homeRibbonsTest': {
    defaultValue: 'CONTROL',
    rules: [
      {
        key: 'home-ribbons-2026',
        hashAttribute: 'id',
        coverage: 1,
        // Everyone is in the first group, so that home looks the same for each new installation.
        weights: [1, 0, 0],
        variations: ['CONTROL', 'KEEP-WATCHING', 'SAVED'],
        meta: [{ key: 'control' }, { key: 'keep-watching' }, { key: 'saved' }],
      },
    ],
  },
};

export const flags = [
  // Without the header the client never opens the stream.
  route('GET', '/api/features/:clientKey', () =>
    json({ status: 200, features: FEATURES }, { headers: { 'x-sse-support': 'enabled', 'cache-control': 'no-cache' } }),
  ),
  route('GET', '/sub/:clientKey', () => ({
    headers: { 'content-type': 'text/event-stream', 'cache-control': 'no-cache' },
    body: { kind: 'stream', opened: (write) => write('retry: 10000\n\n') },
  })),
];
