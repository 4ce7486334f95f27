import { openDialog } from '../dialog/openDialog';
import { page } from '../page';
import { recordCall } from '../testConsole';
import type { Share, ShareOutcome } from './types';

async function copy(text: string): Promise<ShareOutcome> {
  try {
    await navigator.clipboard.writeText(text);
    return { outcome: 'shared', message: 'copied' };
  } catch (error) {
    return { outcome: 'failed', message: error instanceof Error ? error.message : String(error) };
  }
}

export const share: Share = {
  share(text) {
    recordCall('share', 'share', [text]);
    if (!page) return Promise.resolve({ outcome: 'notShared' });
    return new Promise((resolve) => {
      const onDismiss = () => resolve({ outcome: 'dismissed' });
      openDialog({
        testID: 'ShareSheet',
        title: 'Share',
        text,
        isSheet: true,
        actions: [
          { text: 'Close', testID: 'ShareSheet_Close', onPress: onDismiss },
          { text: 'Copy', testID: 'ShareSheet_Copy', look: 'strong', onPress: () => void copy(text).then(resolve) },
        ],
        onDismiss,
      });
    });
  },
};
