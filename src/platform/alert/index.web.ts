/*
 * Shows alerts on the web as a dialog, after recording the call. Where there is no page, nothing
 * opens.
 */
import { openDialog } from '../dialog/openDialog';
import { page } from '../page';
import { recordCall } from '../testConsole';
import type { Alert, AlertButton } from './types';

/**
 * Also replaces an empty list, which would otherwise give a dialog without a way out.
 */
const OK: readonly AlertButton[] = [{ text: 'OK' }];

export const alert: Alert = {
  show(title, message, buttons = OK) {
    recordCall('alert', 'show', [title, message]);
    if (!page) return;
    openDialog({
      testID: 'Alert',
      title,
      text: message,
      actions: (buttons.length > 0 ? buttons : OK).map(({ text, style, onPress }, index) => ({
        text,
        testID: `Alert_Button_${index}`,
        look: style === 'destructive' ? 'destructive' : 'plain',
        onPress: () => onPress?.(),
      })),
    });
  },
};
