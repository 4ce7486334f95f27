/**
 * What stands behind the user store's actions. The flows read the stores, so the stores can't import them: they get them
 * here, when the app loads.
 */
import { endLoginToHome } from '@/analytics/timing/loginToHome';
import { syncAnalyticsProfile } from './flows/analyticsProfile';
import { deleteMyAccount } from './flows/deleteAccount';
import { fetchDataAuthenticated } from './flows/fetchData';
import { fetchDataUnauthenticated } from './flows/fetchDataUnauthenticated';
import { doSignIn } from './flows/signIn';
import { finishSignOut, forgetSession, signOut } from './flows/signOut';
import { doCompleteSocialSignUp, doSignUp } from './flows/signUp';
import { signInWithCredentials } from './flows/startSession';
import { setUserFlows } from './stores/userFlows';

setUserFlows({
  doSignIn,
  doSignUp,
  doCompleteSocialSignUp,
  signInWithCredentials,
  fetchDataAuthenticated,
  fetchDataUnauthenticated,
  signOut,
  forgetSession,
  deleteMyAccount,
  syncAnalyticsProfile,
  endLoginToHome,
});

void finishSignOut();
