import type { Route } from '../http/service';
import { auth } from './auth';
import { cdn } from './cdn';
import { devices } from './devices';
import { download } from './download';
import { events } from './events';
import { flags } from './flags';
import { graphql } from './graphql';
import { help } from './help';
import { images } from './images';
import { links } from './links';
import { media } from './media';
import { pixmill } from './pixmill';
import { podcastLinks, shortPodcastLinks } from './podcastLinks';
import { sdk } from './sdk';
import { bareSite, www } from './www';
import { youtube } from './youtube';

export const DOMAIN = 'vyk.example';

/** Every host that the app may ask, by the first word of its name. A new one is a file here and a line there. */
export const HOSTS: Readonly<Record<string, readonly Route[]>> = {
  auth,
  cdn,
  devices,
  download,
  events,
  flags,
  graphql,
  help,
  images,
  'korvi-links': links,
  links,
  listen: podcastLinks,
  media,
  'partner-links': links,
  pixmill,
  pod: shortPodcastLinks,
  sdk,
  www,
  youtube,
};

export function routesOf(host: string): readonly Route[] | undefined {
  if (host === DOMAIN) return bareSite;
  return host.endsWith(`.${DOMAIN}`) ? HOSTS[host.slice(0, -DOMAIN.length - 1)] : undefined;
}
