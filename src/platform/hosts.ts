/** Every outside host that the app talks to. A build for other servers changes this file alone. */
export const HOSTS = {
  devices: 'https://devices.vyk.example',
  cdn: 'https://cdn.vyk.example',
  graphql: 'https://graphql.vyk.example',
  auth: 'https://auth.vyk.example',
  www: 'https://www.vyk.example',
  download: 'https://download.vyk.example',
  pixmill: 'https://pixmill.vyk.example',
  images: 'https://images.vyk.example',
  media: 'https://media.vyk.example',
  help: 'https://help.vyk.example',
  events: 'https://events.vyk.example',
  flags: 'https://flags.vyk.example',
  sdk: 'https://sdk.vyk.example',
} as const;

/** Hosts whose links may open the app. `scripts/android/withLinks.js` claims them from the system: change both. */
export const LINK_HOSTS = {
  /** The web site, with and without "www.". */
  site: ['vyk.example', 'www.vyk.example'],
  /** Count a click on a link in a mail, then redirect to what the link holds. */
  tracked: ['links.vyk.example', 'partner-links.vyk.example', 'korvi-links.vyk.example'],
  /** The service behind shared podcast links, and its short form. */
  podcasts: { application: 'listen.vyk.example', short: 'pod.vyk.example' },
} as const;
