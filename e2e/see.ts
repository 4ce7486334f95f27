import { expect, type Locator } from '@playwright/test';

// What a person takes for granted, and a test easily misses.

/** Waits until a picture is there and not only its place. `place` is the picture or something around it. */
export async function seePicture(place: Locator): Promise<void> {
  await expect(place).toBeVisible();
  await expect
    .poll(() =>
      place.evaluate((element) => {
        const image = element instanceof HTMLImageElement ? element : element.querySelector('img');
        return image?.complete === true && image.naturalWidth > 0;
      }),
    )
    .toBe(true);
}

/** Waits until a video or a sound really goes on. */
export async function seePlaying(media: Locator): Promise<void> {
  const position = () => media.evaluate((element) => (element as HTMLMediaElement).currentTime);
  const start = await position();
  await expect.poll(position).toBeGreaterThan(start + 0.2);
}
