/** Picture-in-picture is no mode: it is the system's own window around whatever plays. */
export const PLAYER_MODE = {
  /** In the frame of the talk page. */
  NORMAL: 'normal',
  /** In the bar above the tabs. */
  MINI: 'mini',
  FULL: 'full',
} as const;

export type PlayerMode = (typeof PLAYER_MODE)[keyof typeof PLAYER_MODE];
