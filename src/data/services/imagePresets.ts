/** The sizes in which screens show pictures, one function each. Decided once: turning a phone loads nothing anew. */
import { IMAGE_PODCAST_DETAIL, isTabletDevice } from '@/ui/metrics';
import { type PixmillOptions, plimp } from './pixmill';

export const PLIMP_FULL: PixmillOptions = {
  width: isTabletDevice ? 834 : 414,
  height: isTabletDevice ? 470 : 233,
  align: 'top',
};
export const PLIMP_FULL_HERO_TABLET_LANDSCAPE: PixmillOptions = { width: 834, height: 290, align: 'top' };
export const PLIMP_AVATAR: PixmillOptions = { width: 150, height: 150, fit: true };
const PLIMP_PODCAST_COVER: PixmillOptions = { width: 250, height: 250, align: 'top' };
const PLIMP_PODCAST_COVER_DETAIL: PixmillOptions = {
  width: IMAGE_PODCAST_DETAIL,
  height: IMAGE_PODCAST_DETAIL,
  align: 'top',
  fit: true,
};

/** A browser serves the files that it keeps at an address of its own, which no service can reach. */
const ON_THE_WEB = /^https?:\/\/(?!127\.0\.0\.1\b)/;

/** The picture in any size. What has no web address (a downloaded file, an asset, nothing) comes back unchanged. */
export function plimping<Address extends string | number | null | undefined>(
  address: Address,
  options: PixmillOptions,
): Address | string {
  return typeof address === 'string' && ON_THE_WEB.test(address) ? plimp(address, options) : address;
}

const preset =
  (options: PixmillOptions) =>
  <Address extends string | number | null | undefined>(address: Address): Address | string =>
    plimping(address, options);

export const plimpFull = preset(PLIMP_FULL);
export const plimpFullTabletLandscape = preset(PLIMP_FULL_HERO_TABLET_LANDSCAPE);
export const plimpThumb = preset(PLIMP_FULL);
export const plimpThumbSquare = preset(PLIMP_FULL);
export const plimpPodcastCover = preset(PLIMP_PODCAST_COVER);
export const plimpPodcastCoverDetail = preset(PLIMP_PODCAST_COVER_DETAIL);
export const plimpAvatar = preset(PLIMP_AVATAR);
