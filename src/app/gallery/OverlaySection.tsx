/*
 * Offers a button for each kind of toast, dialog and bottom sheet, and shows the last answer given
 * at the top. Toasts go to the global `toast` object and sheets to the parent through
 * `onOpenSheet`, while two of the dialogs are drawn here from local state. Their buttons all end
 * in `close`, which records the answer and takes the dialog away. The static dialog needs no state
 * here, since its promise hands over the answer.
 */
import { useState } from 'react';
import { useTranslate } from '@/i18n/LocaleProvider';
import { Button } from '@/ui/Button';
import { DialogConfirm, type DialogConfirmProps } from '@/ui/DialogConfirm';
import { InfoMsg } from '@/ui/InfoMsg';
import { Typography } from '@/ui/Typography';
import { toast } from '@/ui/toast/toast';
import type { ToastOptions } from '@/ui/toast/useToastStore';
import { Section } from './Section';

export function OverlaySection({ onOpenSheet }: { readonly onOpenSheet: (content: 'text' | 'list') => void }) {
  const t = useTranslate();
  // Holds the dialog's complete props, and undefined means that none is open. The texts are those
  // of the moment the button was pressed, so a later change of language does not reach an open
  // dialog.
  const [dialog, setDialog] = useState<DialogConfirmProps>();
  const [isDownloadOpen, setDownloadOpen] = useState(false);
  const [answer, setAnswer] = useState('');
  const message = t('error.toast');
  // Each key names a button and its test ID, so a new entry is enough to add another toast. Only
  // `plain` has a fixed id, so pressing it again shows a toast with the same id.
  const toasts: Readonly<Record<string, ToastOptions>> = {
    plain: { id: 'same', message },
    titled: { title: t('common.new'), message: t('videoScreen.viewsCountInfo'), timeout: 0 },
    error: { message, error: true, timeout: 0 },
    red: { message, error: true, variant: 'RED', timeout: 0 },
    question: {
      message,
      timeout: 0,
      actions: [
        { title: t('common.cancel'), callback: () => setAnswer('cancel') },
        { title: t('signInLink.button'), callback: () => setAnswer('sign in') },
      ],
    },
  };
  // Takes the answer first and returns the handler, so `close('OK')` can be passed as a prop
  // without running during render. It clears the state of both dialogs, which lets one function
  // serve either of them.
  const close = (given: string) => () => {
    setAnswer(given);
    setDialog(undefined);
    setDownloadOpen(false);
  };
  return (
    <Section title="Overlays">
      <Typography type="body2" testID="Gallery_Answer">
        {answer || '–'}
      </Typography>
      {Object.entries(toasts).map(([name, options]) => (
        <Button
          key={name}
          ghostOnly
          text={`toast: ${name}`}
          testID={`Toast ${name}`}
          onPress={() => toast.show(options)}
        />
      ))}
      <Button ghostOnly text="toast.hide()" testID="Toast hide" onPress={() => toast.hide()} />
      <Button
        ghostOnly
        text="DialogConfirm"
        testID="Dialog"
        onPress={() =>
          setDialog({
            title: t('common.remove'),
            description: t('videoScreen.viewsCountInfo'),
            onPressCancel: close('CANCEL'),
            onPressOk: close('OK'),
            labelOkDestructive: true,
            okTestID: 'Dialog_Ok',
            cancelTestID: 'Dialog_Cancel',
          })
        }
      />
      <Button ghostOnly text="DialogConfirm.Download" testID="Dialog download" onPress={() => setDownloadOpen(true)} />
      <Button
        ghostOnly
        text="DialogConfirm.DownloadStatic"
        testID="Dialog native"
        onPress={() => void DialogConfirm.DownloadStatic().then(setAnswer)}
      />
      <Button ghostOnly text="BottomSheet" testID="Sheet" onPress={() => onOpenSheet('text')} />
      <Button ghostOnly text="BottomSheet with a list" testID="Sheet list" onPress={() => onOpenSheet('list')} />
      <Typography type="caption">
        1,234 <InfoMsg />
      </Typography>
      {dialog && <DialogConfirm visible {...dialog} />}
      {isDownloadOpen && (
        <DialogConfirm.Download
          onPressWifi={close('Wi-Fi')}
          onPressCellular={close('cellular')}
          onPressCancel={close('CANCEL')}
        />
      )}
    </Section>
  );
}
