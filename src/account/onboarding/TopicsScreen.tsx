/*
 * Lets the user pick topics during onboarding, or skip them, and decides where to go next. Both
 * buttons end in submit, which stores the choice unless skipped and then takes one of two roads:
 * goOnWithoutAccount navigates by the frozen workflow variant, goOnSignedIn hands over to the user
 * store's data fetch. A ref guards the signed-in road against repeated presses, and clearing the
 * user's data empties the selection.
 */
import { useRoute } from '@react-navigation/native';
import { memo, useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { usePendingEngagementStore } from '@/account/engagement/pendingEngagement';
import { optionalLoginWork } from '@/account/flows/helpers';
import { useUserStore } from '@/account/stores/user';
import { Analytics } from '@/analytics/Analytics';
import { homeEntryTiming } from '@/analytics/timing/homeEntryTiming';
import { NavigationService } from '@/core/navigation/NavigationService';
import type { TopicsScreenParams } from '@/core/navigation/routes';
import { getNextOnboardingRoute, useOnboardWorkflowStore } from '@/core/onboarding';
import { useAppAvailabilityStore } from '@/core/stores/appAvailabilityStore';
import { SAILTHRU_SUPERTOPICS_LABELS } from '@/core/topics';
import { requestHomeEntrySync } from '@/homeContent/homePreparation';
import { useTranslate } from '@/i18n/LocaleProvider';
import { Button } from '@/ui/Button';
import { Link } from '@/ui/form/Link';
import { OnBoardingHeader } from '@/ui/form/OnBoardingHeader';
import { GUTTER_HORIZONTAL } from '@/ui/metrics';
import { useOrientationStore } from '@/ui/orientationStore';
import { ScreenTemplate } from '@/ui/ScreenTemplate';
import { useIsTablet } from '@/ui/tablet';
import { MultiSelect } from './MultiSelect';
import { getSupertopicLabel } from './supertopicLabel';

/**
 * The key order of the labels is the order of the pills.
 */
const TOPIC_IDS = Object.keys(SAILTHRU_SUPERTOPICS_LABELS);

/** Without an account: to the sign-in, or home. */
function goOnWithoutAccount(): void {
  // The variant is read before reset runs below, because the next route depends on it.
  const { variant, reset } = useOnboardWorkflowStore.getState();
  const route = getNextOnboardingRoute('topics', variant, { isAuthenticated: false });
  // Onboarding goes on here, so the workflow and the pending engagement are left as they are; both
  // are cleared only on the way home.
  if (route !== 'HomeScreen') {
    NavigationService.navigate(route);
    return;
  }
  // Started without waiting for it, so the move to the home screen is not held up.
  void optionalLoginWork(() => requestHomeEntrySync('anonymous'));
  NavigationService.reset(route);
  usePendingEngagementStore.getState().clearPending();
  reset();
}

/** With an account: the data fetch that was interrupted takes the user home. */
async function goOnSignedIn(route: TopicsScreenParams, isSkipped: boolean): Promise<void> {
  // The signed-in road no longer needs the variant, so the workflow is reset before the fetch
  // begins.
  useOnboardWorkflowStore.getState().reset();
  const { fetchDataAuthenticated, profile } = useUserStore.getState();
  const { isSigningIn = false, signInSource, socialNetwork, navigateBackAfterSignIn } = route;
  await fetchDataAuthenticated({
    isSigningIn,
    isAppLoading: !isSigningIn,
    signInSource,
    socialNetwork,
    navigateBackAfterSignIn,
    fetchedProfile: profile ?? undefined,
    topicsCompleted: true,
    topicsSkipped: isSkipped,
    timingAttemptId: homeEntryTiming.resumeAfterOnboarding(),
  });
}

/** Keeps a signed-in user's second press from starting a second fetch, but never for good. */
function useSubmitGuard() {
  // A ref takes effect at once, so two presses within one render cannot both pass. It is released
  // when gathering ends, when the user's data is cleared, and when the work started by submit
  // completes.
  const isSubmitted = useRef(false);
  const isGathering = useAppAvailabilityStore((state) => state.isGathering);
  useEffect(() => {
    if (!isGathering) isSubmitted.current = false;
  }, [isGathering]);
  return isSubmitted;
}

export const Topics = memo(function Topics() {
  const t = useTranslate();
  const route = (useRoute().params ?? {}) as TopicsScreenParams;
  const isTablet = useIsTablet();
  const orientation = useOrientationStore((state) => state.current);
  // Its value is not used; a change of it is what reruns the effect that clears the selection and
  // the guard.
  const clearEpoch = useUserStore((state) => state.clearUserDataEpoch);
  const [selected, setSelected] = useState<readonly string[]>([]);
  const isSubmitted = useSubmitGuard();

  // biome-ignore lint/correctness/useExhaustiveDependencies: each new epoch means that the user's data was cleared.
  useEffect(() => {
    setSelected([]);
    isSubmitted.current = false;
  }, [clearEpoch, isSubmitted]);

  const submit = (isSkipped: boolean) => {
    // Read at the moment of the press, so a change of sign-in state since the last render is
    // respected.
    const { isAuthenticated, isAnonymous, setTopics } = useUserStore.getState();
    // Without authentication the guard stays open: that road just navigates, and the user may come
    // back and press again.
    if (isAuthenticated && isSubmitted.current) return;
    isSubmitted.current = isAuthenticated;
    // Stored before either road starts, so the work that follows can find the new topics. Skipping
    // leaves the stored topics untouched.
    if (!isSkipped) setTopics(selected);
    void Analytics.logEvent(isSkipped ? 'sailthru_onboarding_skip' : 'onboarding_topics_submit');
    // An anonymous user who is authenticated takes different roads: saving topics goes on as if
    // without an account, skipping goes through the signed-in fetch. A user who is not
    // authenticated takes the first road either way.
    if (!isAuthenticated || (isAnonymous && !isSkipped)) return goOnWithoutAccount();
    void optionalLoginWork(() => goOnSignedIn(route, isSkipped)).then(() => {
      isSubmitted.current = false;
    });
  };

  return (
    <ScreenTemplate
      testID="TopicsScreen"
      accessible={false}
      forceSafeArea
      scroll
      contentContainerStyle={styles.content}
    >
      <OnBoardingHeader>
        <OnBoardingHeader.Title testID="Topics_Title" accessible accessibilityLabel={t('topics.title')}>
          {t('topics.title')}
        </OnBoardingHeader.Title>
      </OnBoardingHeader>
      <View testID="Topics_List">
        <MultiSelect
          multiColumn
          appTheme="dark"
          options={TOPIC_IDS.map((id) => ({ id, value: getSupertopicLabel(id) }))}
          selected={selected}
          onChange={setSelected}
          orientation={orientation}
        />
      </View>
      <View style={styles.save}>
        <Button
          testID="Save_Topics_Button"
          block
          text={t('engagement.labels.save')}
          accessibilityLabel={t('engagement.labels.save')}
          enabled={selected.length > 0}
          onPress={() => submit(false)}
        />
      </View>
      <View style={styles.space} />
      <View testID="Topics_SkipWrapper" style={{ marginBottom: isTablet ? 40 : 10 }}>
        <Link testID="SkipSignInLink" onPress={() => submit(true)}>
          {t('signIn.skip')}
        </Link>
      </View>
    </ScreenTemplate>
  );
});

/**
 * The content fills at least the whole height and the flexible space takes what is left, which
 * pushes the skip link to the foot on tall screens.
 */
const styles = StyleSheet.create({
  content: { flexGrow: 1, paddingHorizontal: GUTTER_HORIZONTAL },
  save: { marginTop: 20 },
  space: { flex: 1 },
});
