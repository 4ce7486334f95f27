/*
 * Shows two settings pages for notifications: how often to hear of new talks, and whether to get
 * personal recommendations. For both, a small connected component reads the settings store and
 * hands value and setter to a component that draws the list. A choice is logged for analytics and
 * then passed to the setter with the time it was made. The recommendations page first checks the
 * sign-in and shows a prompt instead of the list to whoever has no account.
 */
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

/**
 * The value that is stored, not the text on screen, which is translated separately. It also
 * decides which analytics event is sent, so row and comparison must share this constant.
 */
const NEVER = 'Opted out';

interface NewOnVykProps {
  /**
   * Null matches none of the four rows.
   */
  readonly allTalks: string | null;
  /**
   * `chosenAt` is in milliseconds, as `Date.now()` gives it.
   */
  readonly setNotificationsNewOnVyk: (frequency: string, chosenAt: number) => void;
}

/** How often the user hears of new talks. */
export function UserNotificationNewOnVykConnected() {
  // Selects this one field, so changes to other settings don't draw the page again.
  const allTalks = useUserSettingsStore(({ notifications }) => notifications.allTalks);
  const setNotificationsNewOnVyk = useUserSettingsStore((settings) => settings.setNotificationsNewOnVyk);
  return <UserNotificationNewOnVyk allTalks={allTalks} setNotificationsNewOnVyk={setNotificationsNewOnVyk} />;
}

export function UserNotificationNewOnVyk({ allTalks, setNotificationsNewOnVyk }: NewOnVykProps) {
  const t = useTranslate();
  const choose = ({ value }: ListItemData) => {
    // Logging isn't waited for, so the choice doesn't depend on how it ends. "Weekly" is logged as
    // on, just like "Daily" and "Trending"; "Opted out" alone is logged as off.
    void Analytics.logEvent(value === NEVER ? 'new_notifications_off' : 'new_notifications_on');
    // List values can be of other types too, such as the booleans of the page below, hence the
    // conversion to a string.
    setNotificationsNewOnVyk(String(value), Date.now());
  };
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
      onPress={choose}
    />
  );
}

interface RecommendationsProps {
  /**
   * Has three states: yes, no, and null for no answer. The rows compare strictly, so null checks
   * neither of them; a plain truth test would show it as "no".
   */
  readonly newRecommendations: boolean | null;
  readonly setNotificationsPersonalRecommendation: (isWanted: boolean, chosenAt: number) => void;
}

/** Whether the user hears of talks picked for them, which takes an account. */
export function UserNotificationPersonalizedRecommendationsWithSettings() {
  const newRecommendations = useUserSettingsStore(({ notifications }) => notifications.newRecommendations);
  const setRecommendation = useUserSettingsStore((settings) => settings.setNotificationsPersonalRecommendation);
  return (
    <UserNotificationPersonalizedRecommendations
      newRecommendations={newRecommendations}
      setNotificationsPersonalRecommendation={setRecommendation}
    />
  );
}

export function UserNotificationPersonalizedRecommendations({
  newRecommendations,
  setNotificationsPersonalRecommendation,
}: RecommendationsProps) {
  const t = useTranslate();
  const isAuthenticated = useUserStore((user) => user.isAuthenticated);
  // Must stay below the hooks: an early return above one of them would change their number between
  // renders once somebody signs in. Because the store is subscribed to, signing in swaps the
  // prompt for the list.
  if (!isAuthenticated) return <SignInFirst />;
  const choose = ({ value }: ListItemData) => {
    void Analytics.logEvent(value ? 'rec_notifications_on' : 'rec_notifications_off');
    // The rows carry true and false themselves, so the answer needs no lookup; `Boolean` narrows
    // the list's wider value type.
    setNotificationsPersonalRecommendation(Boolean(value), Date.now());
  };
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
      onPress={choose}
    />
  );
}

/**
 * Stands in for the list while nobody is signed in, under the same title and with that page's name
 * as its test id. The button leads to the sign-in screen and changes no setting.
 */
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

/**
 * The button fills its row up to 108 points and is centred by the parent beyond that.
 */
const styles = StyleSheet.create({
  center: { alignItems: 'center', gap: 20 },
  button: { width: '100%', maxWidth: 108 },
});
