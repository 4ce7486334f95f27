import { ScreenToCome } from '@/ui/ScreenToCome';

// not built yet: a new account.
export const SignUp = () => <ScreenToCome title="signUp.title" testID="SignUpScreen" />;
