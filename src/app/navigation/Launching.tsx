/*
 * Shows the loading animation in the middle of an otherwise empty screen and leaves a breadcrumb
 * when it appears and when it goes.
 */
import { useEffect } from 'react';
import { View } from 'react-native';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { appStyles } from '@/ui/appStyles';
import { LoaderAnimation as NuclearAnimation } from '@/ui/LoaderAnimation';
import { ScreenTemplate } from '@/ui/ScreenTemplate';

export { NuclearAnimation };

/** What shows until the app knows where to go. */
export function Launching() {
  // The empty dependency list ties the pair to mounting and unmounting, so redraws add no
  // breadcrumbs.
  useEffect(() => {
    ErrorTracker.leaveBreadcrumb('LaunchingScreen Visible');
    return () => ErrorTracker.leaveBreadcrumb('LaunchingScreen Hidden');
  }, []);
  return (
    <ScreenTemplate testID="LaunchingScreen">
      <View style={appStyles.contentCenter}>
        <NuclearAnimation />
      </View>
    </ScreenTemplate>
  );
}
