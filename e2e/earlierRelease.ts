// What a phone holds on the day of the update: records as the release before last wrote them, for Mara, who has turned
// her notifications off. None of them names an owner, which records have had since.

const talks = { watched: ['71041', '71052', '71051'], saved: ['71047', '71048'], liked: ['71050'] };

const profile = {
  id: 40001,
  userVykIdInt: 40001,
  userVykId: '40001',
  email: 'mara@vyk.example',
  first_name: 'Mara',
  last_name: 'Lindqvist',
  favorites: talks.liked.map(Number),
  queue: talks.saved.map(Number),
  watched: talks.watched.map(Number),
  podcast_activities: [],
  lastSync: 1798180401219,
};

const states = {
  'user-storage': {
    email: null,
    hasGoogle: null,
    hasPassword: null,
    isAnonymous: false,
    isAuthenticated: true,
    loginError: false,
    motivators: [],
    topics: ['supertopic_science', 'supertopic_nature'],
    savedList: talks.saved,
    likedList: talks.liked,
    historyList: talks.watched,
    recommendedList: [],
    activity: { favorited: [], watched: [], queued: [] },
    deleteMyAccountResult: '',
    deleteMyAccountSurveyShow: false,
    clearUserDataEpoch: 0,
    profile,
  },
  'user-settings-storage': {
    appTheme: 'light',
    cellularDownloads: false,
    videoResolution: 'SD',
    preferredSubtitleLanguage: 'off',
    appLocale: 'off',
    autoplay: false,
    subtitledTalksOnly: false,
    homepageToggleTooltipDismissed: true,
    notifications: { newRecommendations: true, allTalks: 'Trending', speakerUpdates: null },
  },
  'videos-progress-storage': { progress: { '71041': 0.4 } },
  'podcast-info-storage': { progress: { '20001': 0.3 }, history: ['20001'], activity: {}, dropped: {} },
  'clever-tap-state': {
    hasDeviceNotificationPermission: true,
    showNotificationBanner: false,
    notificationBannerShownOnce: true,
  },
};

export const records: Readonly<Record<string, string>> = Object.fromEntries(
  Object.entries(states).map(([name, state]) => [name, JSON.stringify({ state, version: 0 })]),
);

/** What the messaging service knows of her. */
export const pushProfile = {
  Identity: 40001,
  Name: 'Mara Lindqvist',
  Email: 'mara@vyk.example',
  'MSG-push': false,
  notification_news_updates: false,
  notification_personalized_recommendations: false,
  notification_global_state: 'off',
};
