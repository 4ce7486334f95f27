/*
 * Checks the decisions behind a talk's buttons without drawing any: which question a download
 * raises first, whether a talk counts as YouTube's, and where a dropdown begins. Each test calls a
 * plain function with literal values and compares what it returns, so no case leaves state for the
 * next.
 */
import { describe, expect, it } from 'vitest';
import { getDropdownLeft } from './dropdownPosition';
import { isYoutubeTalk, resolveDownloadQuestion } from './EngagementDialogs';

describe('a download', () => {
  it('asks only before it costs money or deletes something', () => {
    // A row without a fourth entry expects undefined, that is, no question. The row at 0.5 raises
    // none even though cellular downloads are off.
    const cases: [progress: number, isExpensive: boolean, isCellularAllowed: boolean, question?: string][] = [
      [0, false, false],
      [0, true, true],
      [0, true, false, 'cellular'],
      [0.5, true, false],
      [1, false, true, 'delete'],
    ];
    for (const [downloadProgress, isConnectionExpensive, allowsCellularDownloads, question] of cases) {
      const state = { downloadProgress, isConnectionExpensive, allowsCellularDownloads };
      expect(resolveDownloadQuestion({ ...state, isDownloaded: downloadProgress === 1 })).toBe(question);
    }
  });

  it('is not to be had of a talk that another site plays', () => {
    expect(isYoutubeTalk({ youtubeIdentifier: 'x1' })).toBe(true);
    expect(isYoutubeTalk({ youtube_identifier: 'x1' })).toBe(true);
    expect(isYoutubeTalk({ youtubeIdentifier: '', mediaType: 'youtube' })).toBe(true);
    expect(isYoutubeTalk({ youtubeIdentifier: '', youtube_identifier: 'x1', mediaType: 'video' })).toBe(false);
  });
});

it('a menu stays on the screen and beside its button, in both directions', () => {
  // With a screen of 390 and the default width of 150, the start is held between 8 and 390 - 150 -
  // 8 = 232. Left to right, 350 gives 350 - 150 = 200, 20 is raised to 8 and 600 is lowered to
  // 232. Right to left, 16 gives 390 - (16 + 24) - 150 = 200.
  const cases: [iconX: number, isRTL: boolean, start: number][] = [
    [350, false, 200],
    [20, false, 8],
    [600, false, 232],
    [16, true, 200],
    [350, true, 8],
  ];
  for (const [iconX, isRTL, start] of cases) {
    expect(getDropdownLeft({ iconX, iconWidth: 24, screenWidth: 390, isRTL })).toBe(start);
  }
});
