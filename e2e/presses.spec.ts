import { enterAsGuest } from './account';
import { expect, test } from './fixtures';

// What a finger presses that is faster than what it sees.

test.use({ hasFingers: true });

test('an invitation that comes under a tapping finger is not answered by it', async ({ app }) => {
  await enterAsGuest(app);
  await app.evaluate(() => {
    const { getState, persist } = window.__app.notifications;
    getState().setShowNotificationBanner(true);
    return persist.saved();
  });
  await app.reload();
  const taps = await app.evaluate(async () => {
    const find = () => document.querySelector('[data-testid="NotificationBanner_MaybeLater"]');
    while (!find()) await new Promise(requestAnimationFrame);
    const { x, y, width, height } = (find() as Element).getBoundingClientRect();
    const at = { clientX: x + width / 2, clientY: y + height / 2, detail: 1, bubbles: true, cancelable: true };
    const start = performance.now();
    const hits = [];
    for (let now = start; now - start < 500; now = performance.now()) {
      const target = document.elementFromPoint(at.clientX, at.clientY);
      hits.push(find()?.contains(target) ?? false);
      for (const type of ['pointerdown', 'mousedown', 'mouseup', 'click']) {
        target?.dispatchEvent(new (type === 'pointerdown' ? PointerEvent : MouseEvent)(type, at));
      }
      await new Promise((resolve) => setTimeout(resolve, 200));
    }
    return hits;
  });
  expect(taps).toContain(true);
  const maybeLater = app.getByTestId('NotificationBanner_MaybeLater');
  await expect(maybeLater).toBeVisible();
  await maybeLater.click();
  await expect(maybeLater).toHaveCount(0);
});
