import type { Page } from '@playwright/test';
import { expect } from './fixtures';

// The ways into the app. What a new person is asked on the way is answered here, and nowhere else.

export interface Account {
  readonly email: string;
  readonly password: string;
}

/** Has liked, saved and watched talks, and chosen topics. */
export const MARA: Account = { email: 'mara@vyk.example', password: 'harbour-lights' };
/** Has done nothing yet. */
export const NOOR: Account = { email: 'noor@vyk.example', password: 'paper-boats' };
/** Has watched every talk. */
export const OTTO: Account = { email: 'otto@vyk.example', password: 'long-evenings' };

/** Else home invites to notifications after a few seconds, over whatever a test is about to press. */
export async function settleInvitation(app: Page): Promise<void> {
  await app.waitForFunction(() => window.__app !== undefined);
  await app.evaluate(() => {
    const { getState, persist } = window.__app.notifications;
    getState().setShowNotificationBanner(false);
    return persist.saved();
  });
}

/** From the first screen to the tabs, without topics and without an account. */
export async function enterAsGuest(app: Page): Promise<void> {
  await settleInvitation(app);
  await app.getByTestId('Next').click();
  await app.getByTestId('Topics_SkipWrapper').getByTestId('SkipSignInLink').click();
  await app.getByTestId('AuthScreen').getByTestId('SkipSignInLink').click();
  await expect(app.getByTestId('BottomTab_Home')).toBeVisible();
  // Home slides in over the last page. Until it stands still, a tap could hit the tab beside the one that was meant.
  await expect(app.getByTestId('AuthScreen')).toHaveCount(0);
}

/** The same without a tap: a later start of somebody who went in without an account. */
export async function startAsGuest(app: Page): Promise<void> {
  await settleInvitation(app);
  await app.waitForFunction(() => window.__app.user.persist.hasHydrated());
  await app.evaluate(() => window.__app.user.setState({ isAnonymous: true }));
  const records = () => app.evaluate(async () => JSON.stringify(await window.__platform.keyValue()));
  await expect.poll(records).toContain('\\"isAnonymous\\":true');
  await app.reload();
  await expect(app.getByTestId('BottomTab_Home')).toBeVisible();
}

export async function openSignIn(app: Page): Promise<void> {
  await settleInvitation(app);
  await app.getByTestId('WelcomeScreen').getByTestId('SignInLink').click();
  await expect(app.getByTestId('EmailInput')).toBeVisible();
}

/** On the sign-in screen, wherever it was opened from. A sign-in may lie above an earlier one. */
export async function enterAddress(app: Page, email: string): Promise<void> {
  await app.getByTestId('EmailInput').locator('input').last().fill(email);
  await app.getByTestId('AuthScreen').getByTestId('Next').last().click();
}

export async function enterPassword(app: Page, password: string): Promise<void> {
  const screen = app.getByTestId('SignInScreen');
  await screen.locator('input').fill(password);
  await screen.getByTestId('Next').dblclick(); // sends it once
}

/** Through the screens, as a person does. */
export async function signInByHand(app: Page, { email, password }: Account = MARA): Promise<void> {
  await enterAddress(app, email);
  await enterPassword(app, password);
}

/** Past the screens; ends when the account's lists are there. */
export async function signIn(app: Page, account = MARA): Promise<void> {
  await settleInvitation(app);
  await app.getByTestId('Next').first().waitFor(); // the start is over
  await app.evaluate((payload) => window.__app.user.getState().doSignIn('email', payload), account);
  const synced = () => {
    const { profile } = window.__app.user.getState();
    return profile?.lastSync ? profile.email : undefined;
  };
  await expect.poll(() => app.evaluate(synced)).toBe(account.email);
}
