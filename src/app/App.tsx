// These come first, in this order: texts speak the device's language, the rooms know each other, and saved state is on
// its way before any of the modules below is loaded.
import '@/i18n/locale';
import './connections';
import './startup/wiring';
import './testAccess';

import { ApolloProvider } from '@apollo/client';
import { GrowthBookProvider } from '@growthbook/growthbook-react';
import { type ReactNode, useEffect, useState } from 'react';
import { StyleSheet } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { Heartbeater } from '@/account/Heartbeater';
import { useGrowthbookSetup } from '@/analytics/experiments';
import { useEmbraceInitializer } from '@/analytics/timing/embrace';
import { homeColdPhases } from '@/analytics/timing/homeColdPhases';
import { installHomeEntryTimingAnalytics } from '@/analytics/timing/installHomeEntryTimingAnalytics';
import { DatabaseProvider } from '@/app/DatabaseProvider';
import { EmbraceTracerProvider } from '@/core/errorTracker/EmbraceTracerProvider';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { getRuntimeStore } from '@/core/stores/runtimeStore';
import { QueryClientProvider } from '@/data/queries/client';
import { client } from '@/data/services/graphql';
import { DownloadProvider } from '@/downloads/DownloadProvider';
import { InternalServerWithAppState } from '@/downloads/InternalServer';
import { LocaleProvider } from '@/i18n/LocaleProvider';
import { AppStateProvider } from '@/notifications/AppStateProvider';
import { ClevertapProvider } from '@/notifications/ClevertapProvider';
import { DeepLinkProvider } from '@/notifications/DeepLinkProvider';
import { DeepLinksHandler } from '@/notifications/DeepLinksHandler';
import { AppRoot } from '@/platform/appRoot';
import { VideoPlayerProvider } from '@/player/VideoPlayerProvider';
import { AudioPlayerProvider } from '@/podcasts/AudioPlayerProvider';
import { ErrorBoundary } from '@/ui/ErrorBoundary';
import { NavDimensionsContextProvider } from '@/ui/navigation/navDimensions';
import { ToasterProvider } from '@/ui/toast/ToasterProvider';
import { AppAvailabilityManager } from './AppAvailabilityManager';
import { BackgroundTasksManager } from './BackgroundTasksManager';
import { MediaControlsInitializer } from './MediaControlsInitializer';
import { NetworkProvider } from './NetworkProvider';
import { AppContainer } from './navigation/AppContainer';
import { OrientationProvider } from './OrientationProvider';
import { SplashScreen } from './SplashScreen';
import { StagingDebuggerProvider } from './StagingDebugger';
import { AppBooted } from './startup/AppBooted';
import { UpdateChecker } from './UpdateChecker';

installHomeEntryTimingAnalytics(getRuntimeStore);

/** What every screen and service reads from. A service that fails to draw takes the app with it, but not the report. */
function Sources({ children }: { readonly children: ReactNode }) {
  const { gb } = useGrowthbookSetup();
  return (
    <StagingDebuggerProvider>
      <ErrorBoundary>
        <QueryClientProvider>
          <ApolloProvider client={client}>
            <EmbraceTracerProvider>
              <GrowthBookProvider growthbook={gb}>
                <AppRoot>
                  <DatabaseProvider>{children}</DatabaseProvider>
                </AppRoot>
              </GrowthBookProvider>
            </EmbraceTracerProvider>
          </ApolloProvider>
        </QueryClientProvider>
      </ErrorBoundary>
    </StagingDebuggerProvider>
  );
}

/** Works beside the screens for as long as the app runs. Without a database none of it is there. */
function Services() {
  return (
    <>
      <MediaControlsInitializer />
      <Heartbeater />
      <AppBooted />
      <NetworkProvider />
      <OrientationProvider />
      <AppStateProvider />
      <BackgroundTasksManager />
      <InternalServerWithAppState />
      <DeepLinkProvider>
        <ClevertapProvider />
        <DeepLinksHandler />
      </DeepLinkProvider>
    </>
  );
}

/** The players stand above the navigation, so that they play on whatever screen comes. */
function Screens() {
  return (
    <GestureHandlerRootView style={styles.fill}>
      <AppAvailabilityManager>
        <DownloadProvider>
          <AudioPlayerProvider>
            <VideoPlayerProvider>
              <AppContainer />
              <ToasterProvider />
            </VideoPlayerProvider>
          </AudioPlayerProvider>
        </DownloadProvider>
      </AppAvailabilityManager>
    </GestureHandlerRootView>
  );
}

/** The splash is drawn first, and its time runs while all that it covers is made. */
function AppTree() {
  homeColdPhases.mark('app_first_render');
  useEmbraceInitializer();
  const [isSplashThere, setIsSplashThere] = useState(false);
  useEffect(() => setIsSplashThere(true), []);
  return (
    <Sources>
      {isSplashThere && <Services />}
      <LocaleProvider>
        {isSplashThere && (
          <NavDimensionsContextProvider>
            <Screens />
            <UpdateChecker />
          </NavDimensionsContextProvider>
        )}
        <SplashScreen />
      </LocaleProvider>
    </Sources>
  );
}

export const App = ErrorTracker.ErrorWrapper(AppTree);

const styles = StyleSheet.create({ fill: { flex: 1 } });
