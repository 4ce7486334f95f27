// Does nothing on Android and in the browser: only for iOS.
// Remote playback to Apple's receivers. Android has none: the players ask and get nothing.
import type { ViewProps } from 'react-native';
import { useTranslate } from '@/i18n/LocaleProvider';
import { Typography } from '@/ui/Typography';

/** Whether the sound or picture goes to a remote receiver now. */
export const useAirplayConnectivity = (): boolean => false;

/** Whether there is any receiver to send it to. */
export const useExternalPlaybackAvailability = (): boolean => false;

export interface AirplayButtonProps extends ViewProps {
  readonly tintColor?: string;
  readonly activeTintColor?: string;
  readonly prioritizesVideoDevices?: boolean;
}

/** The system's own choice of receivers. */
export const AirplayButton = (_: AirplayButtonProps) => null;

export function ControlsMiddleAirplayStatus() {
  const t = useTranslate();
  if (!useAirplayConnectivity()) return null;
  return (
    <Typography type="body1" testID="ControlsAirplayStatus">
      {t('player.remoteDevice')}
    </Typography>
  );
}
