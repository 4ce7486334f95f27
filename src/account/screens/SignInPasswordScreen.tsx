import { ScreenToCome } from '@/ui/ScreenToCome';

// not built yet: the password.
export const SignInPasswordScreen = () => <ScreenToCome title="signIn.title" testID="SignInPasswordScreen" />;
