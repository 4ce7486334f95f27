import type { HostingPage } from './types';

const nothing = () => '';

export const hostingPage: HostingPage = {
  origin: nothing,
  hostname: nothing,
  address: nothing,
  cookies: nothing,
  setCookie() {},
  acceptsCookies: () => false,
  setLanguage() {},
  setTitle() {},
};
