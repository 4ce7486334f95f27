/*
 * Asks for the first and last name that complete a social sign-up, starting from whatever the
 * route brought along. The name fields feed local state, which decides whether the form is ready,
 * and register sends the trimmed names to the user store. Removing the screen triggers
 * takeBackSignIn through a navigation listener.
 */
import { useNavigation, useRoute } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { isLoginUnderWay } from '@/account/flows/loginOverlay';
import { takeBackSignIn } from '@/account/flows/signOut';
import { useUserStore } from '@/account/stores/user';
import { NavigationService } from '@/core/navigation/NavigationService';
import type { SignUpNameScreenParams } from '@/core/navigation/routes';
import { keyboard } from '@/platform/keyboard';
import { areNamesThere, NameFields, trimmed } from './NameFields';
import { SignUpFrame } from './SignUpFrame';

/** After a first sign-in through Google or Apple, whose profile may lack a name. */
export function SignUpNameScreen() {
  const route = (useRoute().params ?? {}) as SignUpNameScreenParams;
  // Uses || and not ??, so an empty address also falls through to the next source: route, then
  // profile, then store.
  const address = useUserStore(({ profile, email }) => route.email || profile?.email || email);
  // The route's names are only starting values; later edits live here alone.
  const [names, setNames] = useState({ firstName: route.firstName ?? '', lastName: route.lastName ?? '' });
  const [isTyping, setIsTyping] = useState(false);
  const isReady = areNamesThere(names);
  const navigation = useNavigation();

  // Without a name there is no account yet, whichever way one leaves.
  useEffect(() => navigation.addListener('beforeRemove', takeBackSignIn), [navigation]);

  // Runs from the button and from the last name's return key, which ignores the button's state,
  // hence the second check of isReady.
  const register = () => {
    keyboard.dismiss();
    if (!isReady || isLoginUnderWay()) return;
    const { socialNetwork = 'apple', navigateBackAfterSignIn } = route;
    void useUserStore.getState().doCompleteSocialSignUp({ ...trimmed(names), socialNetwork, navigateBackAfterSignIn });
  };

  return (
    <SignUpFrame
      testID="SignUpNameScreen"
      address={address}
      isAvoidingKeyboard={isTyping}
      errorOf="social_name_update"
      isReady={isReady}
      onSubmit={register}
      onCancel={NavigationService.goBack}
    >
      <NameFields
        names={names}
        onChange={(change) => setNames((known) => ({ ...known, ...change }))}
        onSubmit={register}
        onFocusChange={setIsTyping}
      />
    </SignUpFrame>
  );
}
