import { ScreenToCome } from '@/ui/ScreenToCome';

// not built yet: how often the user hears of new talks, and whether of talks picked for them.
export const UserNotificationNewOnVykConnected = () => (
  <ScreenToCome title="notifications.newOnVyk" testID="Settings_UserNotificationNewOnVyk" />
);
export const UserNotificationPersonalizedRecommendationsWithSettings = () => (
  <ScreenToCome
    title="notifications.personalizedRecommendations"
    testID="Settings_UserNotificationPersonalizedRecommendations"
  />
);
