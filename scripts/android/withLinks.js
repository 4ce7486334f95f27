const { withMainActivity } = require('expo/config-plugins');

// Which links open the app, by host (see `src/platform/hosts.ts`). Each host has a filter of its own: the system joins
// all hosts of one filter with all its paths, and would open a mail's link to unsubscribe, too.
const LINKS = {
  'vyk.example': ['/talks/'],
  'www.vyk.example': ['/talks/'],
  'links.vyk.example': ['/click/', '/external/'],
  'partner-links.vyk.example': ['/click/', '/external/'],
  'korvi-links.vyk.example': ['/click/', '/external/'],
  'listen.vyk.example': ['/listen_links/'],
  'pod.vyk.example': ['/'],
};

const FILTERS = Object.entries(LINKS).map(([host, paths]) => ({
  action: 'VIEW',
  autoVerify: true,
  category: ['BROWSABLE', 'DEFAULT'],
  data: paths.map((pathPrefix) => ({ scheme: 'https', host, pathPrefix })),
}));

// The JavaScript asks for the link of the activity's intent when it starts. The system keeps the first one there for as
// long as the app stands among the recent ones: it would open again at each later start, and a new link would be lost
// whenever the system had ended the app in the background.
const BEGIN = 'class MainActivity : ReactActivity() {';
const NEW_LINK = `
  override fun onNewIntent(intent: android.content.Intent) {
    setIntent(intent)
    super.onNewIntent(intent)
  }
`;
const CREATION = 'super.onCreate(null)';
const FORGET_OPENED = `val isReturn = (intent.flags and android.content.Intent.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY) != 0
    if (isReturn || savedInstanceState != null) intent.data = null
    `;

module.exports = (config) =>
  withMainActivity({ ...config, android: { ...config.android, intentFilters: FILTERS } }, (android) => {
    const source = android.modResults.contents;
    for (const place of [BEGIN, CREATION]) {
      if (!source.includes(place)) throw new Error(`MainActivity has no "${place}" to mend its links at`);
    }
    android.modResults.contents = source.replace(BEGIN, BEGIN + NEW_LINK).replace(CREATION, FORGET_OPENED + CREATION);
    return android;
  });

module.exports.LINK_HOSTS = Object.keys(LINKS);
