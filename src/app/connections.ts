// Gives the lower rooms what they need of higher ones. To be loaded before anything is drawn.
import { syncAnalyticsProfile } from '@/account/flows/analyticsProfile';
import { fetchDataUnauthenticated } from '@/account/flows/fetchData';
import { useUserSettingsStore } from '@/account/stores/settings';
import { setUserFlows } from '@/account/stores/userFlows';
import { Analytics } from '@/analytics/Analytics';
import { setLoadedMediaSource } from '@/analytics/playerInformation';
import { setLocaleNeighbours } from '@/i18n/neighbours';
import { clearMediaPlayerAfterDelay, useMediaPlayerStore } from '@/player/controls/mediaPlayerStore';
import { appThemeConnection, hasPlaylistConnection } from '@/ui/connections';

setLocaleNeighbours({
  settings: useUserSettingsStore,
  registerSuperProperties: (properties) => Analytics.registerSuperProperties(properties),
});

appThemeConnection.connect({
  current: () => useUserSettingsStore.getState().appTheme,
  subscribe: (listener) => useUserSettingsStore.subscribe(({ appTheme }) => listener(appTheme)),
});

hasPlaylistConnection.connect({
  current: () => useMediaPlayerStore.getState().playlist.length > 0,
  subscribe: (listener) => useMediaPlayerStore.subscribe(({ playlist }) => listener(playlist.length > 0)),
});

setLoadedMediaSource(useMediaPlayerStore.getState);

setUserFlows({ fetchDataUnauthenticated, syncAnalyticsProfile, clearMediaPlayerAfterDelay });
