// Gives the lower rooms what they need of higher ones. To be loaded before anything is drawn.
import { syncAnalyticsProfile } from '@/account/flows/analyticsProfile';
import { fetchDataUnauthenticated } from '@/account/flows/fetchData';
import { useUserSettingsStore } from '@/account/stores/settings';
import { setUserFlows } from '@/account/stores/userFlows';
import { Analytics } from '@/analytics/Analytics';
import { setLocaleNeighbours } from '@/i18n/neighbours';
import { appThemeConnection } from '@/ui/connections';

setLocaleNeighbours({
  settings: useUserSettingsStore,
  registerSuperProperties: (properties) => Analytics.registerSuperProperties(properties),
});

appThemeConnection.connect({
  current: () => useUserSettingsStore.getState().appTheme,
  subscribe: (listener) => useUserSettingsStore.subscribe(({ appTheme }) => listener(appTheme)),
});

setUserFlows({ fetchDataUnauthenticated, syncAnalyticsProfile });
