import { expo } from '../../../app.json';
import { page } from '../page';
import type { HostingPage } from './types';

export const hostingPage: HostingPage = {
  origin: () => page?.location.origin ?? '',
  hostname: () => page?.location.hostname ?? '',
  address: () => page?.location.href ?? '',
  cookies: () => page?.document.cookie ?? '',
  setCookie(cookie) {
    if (page) page.document.cookie = cookie;
  },
  acceptsCookies: () => page?.navigator.cookieEnabled === true,
  setLanguage(locale) {
    if (page) page.document.documentElement.lang = locale;
  },
  setTitle(title = expo.name) {
    if (page) page.document.title = title;
  },
};
