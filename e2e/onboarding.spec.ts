import type { Page } from '@playwright/test';
import type { ControlClient } from './control';
import { expect, test } from './fixtures';

const TOPICS = 'TopicsScreen';
const SIGN_IN = 'AuthScreen';
const HOME = 'BottomTab_Home';

/** The flags are asked for at the first start, so this comes before it. */
async function startWithRoad(page: Page, control: ControlClient, value: string): Promise<void> {
  const features = { 'vykApp-onboardWorkflowTest': { defaultValue: value } };
  await control.fault({ host: 'flags', path: '/api/features', body: { status: 200, features } });
  await page.goto('/app');
  await expect(page.getByTestId('Onboard_Variant_Badge')).not.toContainText('loading');
  await page.getByTestId('Next').click();
}

/** Needs an account: nothing of the kind may be asked without one. */
const ACCOUNT_REQUESTS = '/(profile|activity|sailthru|session)/';

for (const { value, road, skipsFrom } of [
  { value: 'ACCOUNT-LAST', road: [TOPICS, SIGN_IN, HOME], skipsFrom: [TOPICS, SIGN_IN] },
  { value: 'ACCOUNT-FIRST-OPTIONAL', road: [SIGN_IN, TOPICS, HOME], skipsFrom: [SIGN_IN, TOPICS] },
]) {
  test(`without an account, "${value}" leads ${road.join(', ')}`, async ({ page, control }) => {
    await startWithRoad(page, control, value);
    for (const screen of skipsFrom) await page.getByTestId(screen).getByTestId('SkipSignInLink').click();
    await expect(page.getByTestId(HOME)).toBeVisible();
    await expect(page.getByTestId('Spotlight')).toBeVisible();
    expect(await control.log('devices', ACCOUNT_REQUESTS)).toEqual([]);
    expect(await control.log('auth')).toEqual([]);
  });
}

test('where an account is required, the sign-in cannot be passed by', async ({ page, control }) => {
  await startWithRoad(page, control, 'ACCOUNT-FIRST-REQUIRED');
  await expect(page.getByTestId('EmailInput')).toBeVisible();
  await expect(page.getByTestId('SkipSignInLink')).toHaveCount(0);
});

test('flags that fail at the very first start are there after the next look at another app', async ({
  page,
  control,
}) => {
  await control.fault({ host: 'flags', status: 503 });
  await page.goto('/app');
  const badge = page.getByTestId('Onboard_Variant_Badge');
  await expect(badge).not.toContainText('loading');
  await control.clearFaults();
  const features = { 'vykApp-onboardWorkflowTest': { defaultValue: 'ACCOUNT-FIRST-REQUIRED' } };
  await control.fault({ host: 'flags', path: '/api/features', body: { status: 200, features } });
  for (const state of ['background', 'active'] as const) {
    await page.evaluate((next) => window.__platform.setAppState(next), state);
  }
  await expect(badge).toContainText('EARLIER-AUTH-REQUIRED');
});

test('after a deletion the survey takes an answer, once, and goes', async ({ app, control }) => {
  await app.getByTestId('Next').waitFor();
  await app.evaluate(() => window.__app.user.getState().deletionSurveyShowSet(true));
  await expect(app.getByTestId('RadioButton3')).toHaveText('I have a duplicate account with VYK');
  await app.getByTestId('RadioButton2').click();
  await app.getByTestId('SurveyTextArea').fill('x'.repeat(300));
  await expect(app.getByText('0 characters left')).toBeVisible();
  await app.getByTestId('DoneButton').dblclick();
  await expect(app.getByTestId('DoneButton')).not.toBeInViewport();

  await app.evaluate(() => window.__app.user.getState().deletionSurveyShowSet(true));
  await expect(app.getByTestId('DoneButton')).toBeInViewport();
  await app.evaluate(() => window.__platform.pressBack());
  await expect(app.getByTestId('DoneButton')).not.toBeInViewport();
  expect(await app.evaluate(() => window.__platform.calls.filter((call) => call.operation === 'exitApp'))).toEqual([]);
  await app.evaluate(() => window.__platform.setAppState('background'));
  await expect
    .poll(() => control.events('deactivate_free_form_feedback'))
    .toMatchObject([{ reason: 'broken_app', free_form_feedback: 'x'.repeat(255) }]);
});
