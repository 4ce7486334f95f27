import { enterAsGuest } from './account';
import { expect, test } from './fixtures';

test('a talk with an impossible date stands on home like any other, also at the next start', async ({
  page,
  control,
}) => {
  const odd = {
    id: '99001',
    title: 'From no day at all',
    slug: 'odd_99001',
    duration: 600,
    url: 'https://media.vyk.example/71040/manifest.m3u8',
  };
  await control.publish({
    videos: {
      created: [{ ...odd, published_timestamp: 'soon', filmed_timestamp: 1_700_000_000_000_000_000 }] as never,
    },
    ribbon_videos: { created: [{ id: 'newest_99001', index: -1, video_id: odd.id, ribbon_id: 'newest' }] as never },
  });
  await page.goto('/app');
  await enterAsGuest(page);
  for (const _ of ['first', 'second']) {
    await expect(page.getByText(odd.title).first()).toBeVisible();
    await expect(page.getByTestId('HomeScreen')).toBeVisible();
    await page.reload();
  }
});
