/** The look of the dubbed-audio controls. They lie over a film, so they stay dark whatever the app's theme. */
export const vocariTokens = {
  pill: {
    bg: '#121212',
    glowBorder: 'rgba(255,255,255,0.18)',
    paddingH: 12,
    paddingV: 6,
    radiusLarge: 40,
    rowGapLarge: 16,
    logoWidth: 71,
    logoHeight: 12,
  },
  text: { size: 12, lineHeight: 15, letterSpacing: -0.35, white: '#FFFFFF', inactive: '#828282' },
  toggle: {
    width: 48,
    height: 20,
    knobWidth: 25.7,
    knobHeight: 16.4,
    trackOn: '#158DC0',
    trackOff: '#828282',
    knobColor: '#FFFFFF',
    knobBorder: '#828282',
    padding: 1.8,
    trackRadius: 10,
    knobRadius: 8.2,
  },
  sheet: {
    scrim: '#121212',
    scrimOpacity: 0.65,
    bg: '#444444',
    radius: 8,
    padding: 20,
    headerGap: 24,
    title: '#FFFFFF',
    subtitle: '#B5B5B5',
    listBg: '#121212',
    listRadius: 4,
    listPaddingH: 8,
    listPaddingV: 4,
    rowHeight: 40,
    rowGap: 6,
    divider: '#828282',
    badgeBg: '#262626',
    badgeRadius: 2,
    checkSize: 18,
  },
  partner: { size: 12, lineHeight: 15, letterSpacing: -0.35 },
} as const;

export const vocariTooltipTokens = {
  bg: '#696969',
  ctaBg: '#FFFFFF',
  ctaText: '#121212',
  cardRadius: 4,
  /** The arrow is as high as this and twice as wide. */
  arrowSize: 8,
  cardMaxWidth: 260,
  ctaHeight: 25,
  /** From the edge of the screen or of the player. */
  sideMargin: 16,
} as const;

export const vocariTooltipShadow = {
  shadowColor: '#000000',
  shadowOffset: { width: 0, height: 4 },
  shadowRadius: 4,
  shadowOpacity: 0.25,
  elevation: 4,
} as const;
