/*
 * Builds the first settings page as one list between a profile header and the account footer. Rows
 * are plain data made from the stores on each render, and two shared handlers act on them: a press
 * opens a web page or navigates, a flipped switch is found by its row id. The handlers write to
 * the stores, and the subscriptions in the row hook bring the new values back to the list.
 */
import { openPrivacyPolityUrl, openTosUrl } from '@/account/screens/openUrl';
import { useUserSettingsStore } from '@/account/stores/settings';
import { useUserStore } from '@/account/stores/user';
import { Analytics } from '@/analytics/Analytics';
import { NavigationService } from '@/core/navigation/NavigationService';
import type { ScreenName } from '@/core/navigation/routes';
import { useRuntimeStore } from '@/core/stores/runtimeStore';
import { expensiveConnectionConfig } from '@/downloads/conditions';
import { useTranslate } from '@/i18n/LocaleProvider';
import type { TextKey } from '@/i18n/textKeys';
import { ListInner, type ListItemData } from '@/ui/ListInner/ListInner';
import { GUTTER_HORIZONTAL } from '@/ui/metrics';
import { ScreenTemplate } from '@/ui/ScreenTemplate';
import { accountEmailOf, canAccessDubbedBackfill } from './BackfillScreen';
import { Footer } from './Footer';
import { Header } from './ProfileHeader';

/**
 * The path is optional because switches and web pages have none.
 */
type Row = ListItemData & { readonly path?: ScreenName };

/**
 * Reads the store at the moment of the call, so the handlers can live outside the component
 * without holding old state.
 */
const settings = () => useUserSettingsStore.getState();

/** What each switch does, by the id of its row. Events go out before the setting changes. */
const SWITCHES: Readonly<Record<string, (isOn: boolean) => void>> = {
  // The switch stands for the light theme, so on means light and off means dark.
  themeToggle(isOn) {
    void Analytics.logEvent(isOn ? 'light_mode_on' : 'light_mode_off');
    settings().appThemeSet(isOn ? 'light' : 'dark');
  },
  // The spelling of this key must match the id given to the row below. Changing only one of them
  // would leave the switch without an effect, because an unknown id is ignored.
  celullarDownloads(isOn) {
    void Analytics.logEvent(isOn ? 'cellular_downloads_on' : 'cellular_downloads_off');
    settings().cellularDownloadsSet(isOn);
  },
  autoplayToggle(isOn) {
    void Analytics.logEvent(isOn ? 'autoplay_on' : 'autoplay_off');
    settings().autoplaySet(isOn);
  },
  // This one goes to the runtime store instead of the user's settings, and logs no event.
  expensiveConnectionOverride: (isOn) => useRuntimeStore.getState().setExpensiveConnectionOverride(isOn),
};

/** Pages of the web site. */
const PAGES: Readonly<Record<string, typeof openTosUrl>> = {
  privacyPolicy: openPrivacyPolityUrl,
  termsOfUse: openTosUrl,
};

/**
 * An external path wins over a screen path. Switch rows have neither, so pressing one does nothing
 * here.
 */
function pressRow(row: Row): void {
  const { path, externalPath } = row;
  if (externalPath) {
    void Analytics.logEvent('privacy_policy_click');
    // A name that isn't in the table is skipped by the optional call instead of throwing.
    void PAGES[externalPath]?.({ screen: 'UserSettings', item: row });
  } else if (path) {
    NavigationService.navigate(path);
  }
}

/**
 * The id is turned into a string for the lookup. A row without an id becomes "undefined", finds no
 * entry and is ignored.
 */
const flipSwitch = ({ id }: Row, isOn: boolean) => SWITCHES[String(id)]?.(isOn);

/** All that can be set, in order. */
function useRows(): readonly Row[] {
  const t = useTranslate();
  // Each value has its own selector, so the rows are built again only when one of the values shown
  // has changed, not on each change in a store.
  const isLight = useUserSettingsStore((state) => state.appTheme === 'light');
  const cellularDownloads = useUserSettingsStore((state) => state.cellularDownloads);
  const videoResolution = useUserSettingsStore((state) => state.videoResolution);
  const autoplay = useUserSettingsStore((state) => state.autoplay);
  const isForcedExpensive = useRuntimeStore((state) => state.expensiveConnectionOverride);
  const isAuthenticated = useUserStore((user) => user.isAuthenticated);
  // The email is used only to decide whether the last row is offered.
  const email = useUserStore(accountEmailOf);

  const toggle = (id: string, label: TextKey, value: boolean, testID: string): Row => ({
    id,
    label: t(label),
    value,
    isToggle: true,
    testID,
  });
  // The extra fields are spread last and therefore win. The deletion row passes an undefined
  // testID, which removes the generated "UserDeleteAccountOption"; the feedback row adds the flag
  // for a new section.
  const link = (label: TextKey, path: ScreenName, more?: Row): Row => ({
    label: t(label),
    path,
    showArrow: true,
    testID: `${path}Option`,
    ...more,
  });
  // The external path is a key of the table of web pages, not an address. Both places have to use
  // the same name.
  const page = (externalPath: string, label: TextKey, testID: string): Row => ({
    label: t(label),
    externalPath,
    showArrow: true,
    testID,
  });
  // The order here is the order on the page. Eleven rows are always present; the network override,
  // account deletion and backfill rows depend on conditions and leave false in their place when
  // not met.
  const rows: readonly (Row | false)[] = [
    toggle('themeToggle', 'settings.lightMode', isLight, 'Settings_LightModeToggle'),
    toggle('celullarDownloads', 'settings.cellularDownloads', cellularDownloads, 'Settings_CellularDownloadsToggle'),
    expensiveConnectionConfig.allowExpensiveConnectionOverride &&
      toggle(
        'expensiveConnectionOverride',
        'settings.forceExpensiveNetwork',
        isForcedExpensive,
        'Settings_ExpensiveConnectionToggle',
      ),
    link('settings.videoResolution', 'UserVideoResolutionScreen', { note: videoResolution }),
    toggle('autoplayToggle', 'settings.autoplay', autoplay, 'Settings_AutoplayToggle'),
    link('settings.languages', 'UserLanguagesScreen'),
    link('settings.notifications', 'UserNotificationsScreen'),
    link('settings.yourInterests', 'UserInterestsScreen'),
    link('settings.feedback', 'UserFeedbackScreen', { listItemNewSection: true }),
    link('settings.about', 'UserAboutVYKScreen'),
    page('privacyPolicy', 'settings.privacyPolicy', 'UserPrivacyPolicyScreenOption'),
    page('termsOfUse', 'settings.termsOfUse', 'UserTermsOfUseScreenOption'),
    isAuthenticated &&
      link('settings.deleteMyAccount', 'UserDeleteAccount', { id: 'deleteMyAccount', testID: undefined }),
    canAccessDubbedBackfill(email) && {
      label: 'Dubbed streams backfill',
      path: 'UserDubbedBackfillScreen',
      showArrow: true,
      listItemNewSection: true,
      testID: 'UserDubbedBackfillScreenOption',
    },
  ];
  // Removes the places left by unmet conditions, so the list receives real rows only. A signed-out
  // user without the override or the backfill gets 11 rows out of 14 entries.
  return rows.filter((row) => row !== false);
}

/**
 * Kept outside the component so that the list gets the same object on each render.
 */
const itemProps = { insetHorizontal: GUTTER_HORIZONTAL };

/** The first page of the settings. */
export function UserSettingsWithNetwork() {
  return (
    <ScreenTemplate testID="UserSettings">
      <Header />
      <ListInner
        data={useRows()}
        onPress={pressRow}
        onValueChange={flipSwitch}
        itemProps={itemProps}
        ListFooterComponent={Footer}
        listTestID="UserSettingsScreen"
        testID="UserSettingsScreen"
      />
    </ScreenTemplate>
  );
}
