/**
 * Kinds, states and modes that several rooms exchange. Their texts are stored on devices and sent with analytics, so
 * they stay as they are, also where a text differs from its name.
 */

export const ENGAGEMENT_TYPES = {
  LIKE: 'like',
  SAVE: 'save',
  SHARE: 'share',
  DOWNLOAD: 'download',
  TALK_READ_TRANSCRIPT: 'talkReadTranscript',
  TALK_TRANSCRIPT_CLICK: 'talkTranscriptClick',
  TALK_SET_TRANSCRIPT_LANGUAGE: 'talkSetTranscriptLanguage',
} as const;
export type ENGAGEMENT_TYPES = (typeof ENGAGEMENT_TYPES)[keyof typeof ENGAGEMENT_TYPES];

/** How a downloaded talk is stored. */
export const IDownloadType = {
  MP3: 'MP3',
  MP4: 'MP4',
  HLS: 'HLS',
  AVASSET: 'AVASSET',
  AVASSET_DEPRECATED: 'AVAsset',
  EXOPLAYER: 'EXOPLAYER',
} as const;
export type IDownloadType = (typeof IDownloadType)[keyof typeof IDownloadType];

export const IMediaPlayerItemMediaType = { VIDEO: 'VIDEO', AUDIO: 'AUDIO', PODCAST: 'PODCAST' } as const;
export type IMediaPlayerItemMediaType = (typeof IMediaPlayerItemMediaType)[keyof typeof IMediaPlayerItemMediaType];

export const MediaPlayerErrorType = { DAI: 'DAI' } as const;
export type MediaPlayerErrorType = (typeof MediaPlayerErrorType)[keyof typeof MediaPlayerErrorType];

export const IMediaPlayerPlaybackState = {
  BUFFERING: 'BUFFERING',
  PAUSED: 'PAUSED',
  PLAYING: 'PLAYING',
  SEEKING: 'SEEKING',
  ENDED: 'ENDED',
} as const;
export type IMediaPlayerPlaybackState = (typeof IMediaPlayerPlaybackState)[keyof typeof IMediaPlayerPlaybackState];

export const IMediaPlayerMode = {
  INLINE: 'INLINE',
  MINI: 'MINI',
  PORTRAIT: 'PORTRAIT',
  LANDSCAPE: 'LANDSCAPE',
  CLOSED: 'CLOSED',
} as const;
export type IMediaPlayerMode = (typeof IMediaPlayerMode)[keyof typeof IMediaPlayerMode];

/** Whether a toast stands or is on its way out. */
export const TOAST_STATUS = { IN: 'in', OUT: 'out' } as const;
export type TOAST_STATUS = (typeof TOAST_STATUS)[keyof typeof TOAST_STATUS];

export const TOAST_VARIANTS = { RED: 'RED', BLUE: 'BLUE' } as const;
export type TOAST_VARIANTS = (typeof TOAST_VARIANTS)[keyof typeof TOAST_VARIANTS];

export const DEVICE_ORIENTATIONS = { PORTRAIT: 'PORTRAIT', LANDSCAPE: 'LANDSCAPE' } as const;
export type DEVICE_ORIENTATIONS = (typeof DEVICE_ORIENTATIONS)[keyof typeof DEVICE_ORIENTATIONS];

export const APP_THEME = { LIGHT: 'light', DARK: 'dark' } as const;
export type APP_THEME = (typeof APP_THEME)[keyof typeof APP_THEME];

/** Stands where a callback is expected and none is given yet. */
export function EmpyDefaultFunctionValue(..._: readonly unknown[]): null {
  return null;
}
