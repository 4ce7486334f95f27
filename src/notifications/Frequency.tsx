import { StyleSheet, View } from 'react-native';
import { useUserSettingsStore } from '@/account/stores/settings';
import { useUserStore } from '@/account/stores/user';
import { Analytics } from '@/analytics/Analytics';
import { NavigationService } from '@/core/navigation/NavigationService';
import { useTranslate } from '@/i18n/LocaleProvider';
import { ListPage } from '@/settings/ListPage';
import { ScreenHeader } from '@/settings/ScreenHeader';
import { Button } from '@/ui/Button';
import type { ListItemData } from '@/ui/ListInner/ListInner';
import { ScreenTemplate } from '@/ui/ScreenTemplate';
import { Typography } from '@/ui/Typography';

const NEVER = 'Opted out';
const settings = () => useUserSettingsStore.getState();

function chooseFrequency({ value }: ListItemData): void {
  void Analytics.logEvent(value === NEVER ? 'new_notifications_off' : 'new_notifications_on');
  settings().setNotificationsNewOnVyk(String(value), Date.now());
}

/** How often the user hears of new talks. */
export function UserNotificationNewOnVykConnected() {
  const t = useTranslate();
  const allTalks = useUserSettingsStore(({ notifications }) => notifications.allTalks);
  return (
    <ListPage
      name="Settings_UserNotificationNewOnVyk"
      title={t('notifications.newOnVyk')}
      subtitle={t('notifications.allNewTalksDescription')}
      data={[
        { value: 'Daily', label: t('notifications.allNewTalksDaily') },
        { value: 'Trending', label: t('notifications.allNewTalksTrending') },
        { value: 'Weekly', label: t('notifications.allNewTalksWeekly') },
        { value: NEVER, label: t('notifications.allNewTalksOptedOut') },
      ]}
      isCheck
      value={allTalks}
      onPress={chooseFrequency}
    />
  );
}

function chooseRecommendations({ value }: ListItemData): void {
  void Analytics.logEvent(value ? 'rec_notifications_on' : 'rec_notifications_off');
  settings().setNotificationsPersonalRecommendation(Boolean(value), Date.now());
}

/** Whether the user hears of talks picked for them, which takes an account. */
export function UserNotificationPersonalizedRecommendationsWithSettings() {
  const t = useTranslate();
  const isAuthenticated = useUserStore((user) => user.isAuthenticated);
  const newRecommendations = useUserSettingsStore(({ notifications }) => notifications.newRecommendations);
  if (!isAuthenticated) return <SignInFirst />;
  return (
    <ListPage
      name="Settings_UserNotificationPersonalizedRecommendations"
      title={t('notifications.personalizedRecommendations')}
      subtitle={t('notifications.newRecommendationsDescription')}
      data={[
        { value: true, label: t('notifications.newRecommendationsYes'), isChecked: newRecommendations === true },
        { value: false, label: t('notifications.newRecommendationsNo'), isChecked: newRecommendations === false },
      ]}
      isCheck
      onPress={chooseRecommendations}
    />
  );
}

function SignInFirst() {
  const t = useTranslate();
  const signIn = t('signInLink.button');
  return (
    <ScreenTemplate scroll testID="Settings_UserNotificationPersonalizedRecommendations">
      <ScreenHeader title={t('notifications.personalizedRecommendations')} />
      <View style={styles.center}>
        <Typography type="body2" textAlign="center">
          {`${t('notifications.personalizedRecommendationsSignIn')}.`}
        </Typography>
        <View style={styles.button}>
          <Button
            blue
            text={signIn}
            accessibilityLabel={signIn}
            onPress={() => NavigationService.navigateToSignIn()}
            testID="NotificationRecommendations_SignInButton"
          />
        </View>
      </View>
    </ScreenTemplate>
  );
}

const styles = StyleSheet.create({
  center: { alignItems: 'center', gap: 20 },
  button: { width: '100%', maxWidth: 108 },
});
