// Gives the lower rooms what they need of higher ones. To be loaded before anything is drawn.
import '@/account/actions';
import { setConfig } from '@/account/auth/config';
import { setDownloadWork } from '@/account/stores/downloads';
import { useUserSettingsStore } from '@/account/stores/settings';
import { setPlayers } from '@/account/stores/userFlows';
import { Analytics } from '@/analytics/Analytics';
import { setLoadedMediaSource } from '@/analytics/playerInformation';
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

setPlayers({
  clearMediaPlayerAfterDelay,
  closePlayers() {
    closePodcast();
    closeTalk();
  },
});
