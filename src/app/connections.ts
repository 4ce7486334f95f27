// Gives the lower rooms what they need of higher ones. To be loaded before anything is drawn.
import '@/account/actions';
import { setConfig } from '@/account/auth/config';
import { setDownloadWork, useDownloadStore } from '@/account/stores/downloads';
import { useVideosProgressStore } from '@/account/stores/progress';
import { useUserSettingsStore } from '@/account/stores/settings';
import { useUserStore } from '@/account/stores/user';
import { setPlayers } from '@/account/stores/userFlows';
import { Analytics } from '@/analytics/Analytics';
import { setLoadedMediaSource } from '@/analytics/playerInformation';
import { AUTH_SERVICE } from '@/data/services/endpoints';
import { setOwnTalks } from '@/data/sync/removeUnlisted';
import { downloadQueue } from '@/downloads/downloadQueue';
import { setLocaleNeighbours } from '@/i18n/neighbours';
import { clearMediaPlayerAfterDelay, useMediaPlayerStore } from '@/player/controls/mediaPlayerStore';
import { closePodcast, closeTalk } from '@/player/mediaRegistry';
import { keepWatchingIds } from '@/talks/useUserActivityVideoIds';
import { appThemeConnection, hasPlaylistConnection } from '@/ui/connections';
import { waitForStoresHydrated } from './startup/hydrationGate';

/**
 * Used twice below: by the locale's neighbours and by the user flows.
 */
function closePlayers(): void {
  closePodcast();
  closeTalk();
}

setLocaleNeighbours({
  settings: useUserSettingsStore,
  // Wrapped in an arrow so that the method is called on Analytics and keeps its this.
  registerSuperProperties: (properties) => Analytics.registerSuperProperties(properties),
  closePlayers,
});

appThemeConnection.connect({
  current: () => useUserSettingsStore.getState().appTheme,
  // Nothing is compared with the earlier theme here, so the listener can be told the same theme
  // twice.
  subscribe: (listener) => useUserSettingsStore.subscribe(({ appTheme }) => listener(appTheme)),
});

// Narrows the playlist to whether it holds anything: growing from one entry to two tells true
// again, and emptying it tells false.
hasPlaylistConnection.connect({
  current: () => useMediaPlayerStore.getState().playlist.length > 0,
  subscribe: (listener) => useMediaPlayerStore.subscribe(({ playlist }) => listener(playlist.length > 0)),
});

// The getter itself is passed, not its result, so the state is read when it is asked for and not
// frozen at load.
setLoadedMediaSource(useMediaPlayerStore.getState);

setDownloadWork(downloadQueue);

setConfig(AUTH_SERVICE);

setPlayers({ clearMediaPlayerAfterDelay, closePlayers });

// Gathers the ids of the talks that are the user's own: saved, begun or downloaded. One that is
// several of these appears several times.
setOwnTalks(async () => {
  // However long it takes: without them, what is somebody's own would go.
  await waitForStoresHydrated([useUserStore, useVideosProgressStore, useDownloadStore]);
  // Read after the wait, since a snapshot taken before it could lack what hydration brings in.
  const { savedList, historyList } = useUserStore.getState();
  const begun = keepWatchingIds(historyList, useVideosProgressStore.getState().progress);
  // Saved ids become strings, to match the download ids, which Object.keys gives as strings.
  return [...savedList.map(String), ...begun, ...Object.keys(useDownloadStore.getState().downloads)];
});
