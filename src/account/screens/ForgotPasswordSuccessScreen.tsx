import { ScreenToCome } from '@/ui/ScreenToCome';

// not built yet: the new password is on its way.
export const ForgotPasswordSuccess = () => <ScreenToCome title="signIn.title" testID="ForgotPasswordSuccessScreen" />;
