import type { MediaSessionFacility } from './types';

/** The players bring their own notification, with the metadata of their source; they report what is done there. */
export const mediaSession: MediaSessionFacility = { take: () => ({ show() {}, release() {} }) };
