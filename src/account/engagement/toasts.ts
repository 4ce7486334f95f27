/** What the buttons that like, save and download say. */
import { TOAST_IDS, TOAST_TIMEOUTS } from '@/core/constants';
import { t } from '@/i18n/t';
import type { TextKey } from '@/i18n/textKeys';
import { toast } from '@/ui/toast/toast';

const WHY_SIGN_IN: Readonly<Record<string, TextKey>> = {
  like: 'engagement.notAuthed.like',
  save: 'engagement.notAuthed.save',
  downloadAdd: 'engagement.notAuthed.download',
  downloadRemove: 'engagement.notAuthed.download',
};

export const needsAccount = (action: string): boolean => Object.hasOwn(WHY_SIGN_IN, action);

/** Tells why `action` needs an account, and offers the way to one. */
export function askToSignIn(action: string, signIn: () => void): void {
  const reason = WHY_SIGN_IN[action];
  if (!reason) return;
  toast.show({
    id: TOAST_IDS.NOT_AUTHED_WARN,
    timeout: TOAST_TIMEOUTS.SIGN_IN_WARN,
    message: t(reason),
    actions: [
      { title: t('common.cancel'), callback: hideSignInQuestion },
      { title: t('signInLink.button'), callback: signIn },
    ],
  });
}

export function hideSignInQuestion(): void {
  toast.hide(TOAST_IDS.NOT_AUTHED_WARN);
}

type DownloadStep = 'started' | 'cancelled' | 'removed';

/** Each takes the place of what was last said of the same talk. */
export function tellOfDownload(talkId: string, step: DownloadStep): void {
  toast.show({ id: `download_behavior_${talkId}`, message: t(`engagement.download.${step}`) });
}

export function tellOfSave(talkId: string, isSaved: boolean): void {
  const id = `save_${talkId}`;
  if (isSaved) toast.show({ id, message: t('engagement.queue.success') });
  else toast.hide(id);
}
