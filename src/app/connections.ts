// Gives the lower rooms what they need of higher ones. To be loaded before anything is drawn.
import { setConfig } from '@/account/auth/config';
import { syncAnalyticsProfile } from '@/account/flows/analyticsProfile';
import { deleteMyAccount } from '@/account/flows/deleteAccount';
import { fetchDataAuthenticated } from '@/account/flows/fetchData';
import { fetchDataUnauthenticated } from '@/account/flows/fetchDataUnauthenticated';
import { doSignIn } from '@/account/flows/signIn';
import { forgetSession, signOut } from '@/account/flows/signOut';
import { doCompleteSocialSignUp, doSignUp } from '@/account/flows/signUp';
import { signInWithCredentials } from '@/account/flows/startSession';
import { setDownloadWork } from '@/account/stores/downloads';
import { useUserSettingsStore } from '@/account/stores/settings';
import { setUserFlows } from '@/account/stores/userFlows';
import { Analytics } from '@/analytics/Analytics';
import { setLoadedMediaSource } from '@/analytics/playerInformation';
import { endLoginToHome } from '@/analytics/timing/loginToHome';
import { AUTH_SERVICE } from '@/data/services/endpoints';
import { cancelDownload, startDownload } from '@/downloads/download';
import { initialize } from '@/downloads/initialize';
import { processQueue } from '@/downloads/queue';
import { setLocaleNeighbours } from '@/i18n/neighbours';
import { clearMediaPlayerAfterDelay, useMediaPlayerStore } from '@/player/controls/mediaPlayerStore';
import { closePodcast, closeTalk } from '@/player/mediaRegistry';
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

setDownloadWork({ initialize, processQueue, startDownload, cancelDownload });

setConfig(AUTH_SERVICE);

setUserFlows({
  doSignIn,
  signInWithCredentials,
  doSignUp,
  doCompleteSocialSignUp,
  signOut,
  deleteMyAccount,
  endLoginToHome,
  fetchDataAuthenticated,
  fetchDataUnauthenticated,
  syncAnalyticsProfile,
  clearMediaPlayerAfterDelay,
  forgetSession,
  closePlayers() {
    closePodcast();
    closeTalk();
  },
});
