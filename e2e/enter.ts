import type { Page } from '@playwright/test';
import { expect } from './fixtures';

/** From the first screen to the tabs, without topics and without an account. */
export async function enterAsGuest(app: Page): Promise<void> {
  await app.getByTestId('Next').click();
  await app.getByTestId('Topics_SkipWrapper').getByTestId('SkipSignInLink').click();
  await app.getByTestId('AuthScreen').getByTestId('SkipSignInLink').click();
  await expect(app.getByTestId('BottomTab_Home')).toBeVisible();
}
