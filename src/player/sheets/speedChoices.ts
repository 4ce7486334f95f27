import type { ListItemData } from '@/ui/ListInner/ListInner';

/** The speeds that both players offer. Like the rest of their sheets, they read the same in every language. */
export const speedChoices = (testIdPrefix: string): readonly ListItemData[] =>
  [0.5, 0.75, 1, 1.25, 1.5, 1.75, 2].map((speed) => ({
    label: speed === 1 ? 'Normal (1x)' : `${speed}x`,
    value: String(speed),
    testID: `${testIdPrefix}${speed}`,
  }));
