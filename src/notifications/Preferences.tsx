import { ScreenToCome } from '@/ui/ScreenToCome';

// not built yet: which notifications the user wants.
export const UserNotifications = () => (
  <ScreenToCome title="settings.notifications" testID="Settings_UserNotifications" />
);
