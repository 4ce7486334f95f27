const STORE_HOST = 'play.google.com';

export const pageAddress = (applicationId: string): string =>
  `https://${STORE_HOST}/store/apps/details?id=${encodeURIComponent(applicationId)}`;
