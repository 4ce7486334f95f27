import { useUserStore } from '@/account/stores/user';
import { useTranslate } from '@/i18n/LocaleProvider';
import { DialogConfirm } from '@/ui/DialogConfirm';

/** What became of a request to delete the account, told wherever its user is by then. A deleted account is signed out. */
export function DeletionResult() {
  const t = useTranslate();
  const result = useUserStore((user) => user.deleteMyAccountResult);
  const accept = () => {
    const { deleteMyAccountResultSet, signOut } = useUserStore.getState();
    deleteMyAccountResultSet();
    if (result === 'SUCCESS') void signOut(true);
  };
  return (
    <DialogConfirm
      visible={result !== ''}
      description={t(result === 'SUCCESS' ? 'deleteMyAccountAlert.messageOk' : 'deleteMyAccountAlert.messageFail')}
      onPressOk={accept}
      okTestID="DeletionResultDialog_Ok"
      testID="DeletionResultDialog"
    />
  );
}
