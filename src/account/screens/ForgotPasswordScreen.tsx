import { ScreenToCome } from '@/ui/ScreenToCome';

// not built yet: asking for a new password.
export const ForgotPassword = () => <ScreenToCome title="signIn.title" testID="ForgotPasswordScreen" />;
