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
