import { enterAsGuest } from './account';
import { expect, test } from './fixtures';

test('a talk with an impossible date stands on home like any other; one that was withdrawn says so', async ({
  page,
  control,
}) => {
  const odd = { id: '99001', title: 'From no day at all', slug: 'odd', duration: 600 };
  await control.publish({
    videos: {
      created: [{ ...odd, published_timestamp: 'soon', filmed_timestamp: 1_700_000_000_000_000_000 }] as never,
    },
    ribbon_videos: { created: [{ id: '60_99001', index: -1, video_id: odd.id, ribbon_id: '60' }] as never },
  });
  await page.goto('/app');
  await enterAsGuest(page);
  const card = page.getByTestId(`ContentThumb_${odd.id}`).getByText(odd.title);
  await expect(card).toBeVisible(); // once the first sync is through

  await control.publish({ videos: { deleted: [odd.id] } });
  await page.reload();
  await expect(card).toBeVisible(); // the stored home
  await expect
    .poll(async () => (await control.log('cdn', 'diff')).filter(({ status }) => status === 200).length)
    .toBeGreaterThan(1);
  await card.click();
  await expect(page.getByTestId('TalkNotFound')).toHaveText("We couldn't find the video you're looking for.");
});
