import { expect, test } from './fixtures';
import { findBadTexts, findCutTabNames } from './see';

// The narrowest phones that many people have.
test.use({ viewport: { width: 360, height: 640 } });

test('the way into the app can be read and walked with the largest text', async ({ page }) => {
  const see = async (testID: string) => {
    await expect(page.getByTestId(testID)).toBeInViewport();
    await expect.poll(() => page.evaluate(findBadTexts)).toEqual([]);
  };
  await page.goto('/app?fontScale=2');
  await see('WelcomeScreen');
  await page.getByTestId('Next').click();
  await see('TopicsScreen');
  await page.getByTestId('Topics_SkipWrapper').getByTestId('SkipSignInLink').click();
  await see('AuthScreen');
  await page.getByTestId('EmailInput').locator('input').fill('someone.new@vyk.example');
  await page.getByTestId('AuthScreen').getByTestId('Next').click();
  await see('SignUpScreen');
  await page.getByTestId('SignUpScreen').getByTestId('Cancel').click();
  await page.getByTestId('EmailInput').locator('input').fill('mara@vyk.example');
  await page.getByTestId('AuthScreen').getByTestId('Next').click();
  await see('SignInScreen');
  await page.getByTestId('ForgotPassword').click();
  await see('ForgotPasswordScreen');
  await page.getByTestId('ForgotPasswordScreen').getByTestId('Cancel').click();
  await page.getByTestId('AuthScreen').getByTestId('SkipSignInLink').click();

  await expect(page.getByRole('tab')).toHaveCount(5);
  await expect.poll(() => findCutTabNames(page)).toEqual([]);
});
