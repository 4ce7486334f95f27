import { ScreenToCome } from '@/ui/ScreenToCome';

// not built yet: the missing name of a new account.
export const SignUpNameScreen = () => <ScreenToCome title="signUp.title" testID="SignUpNameScreen" />;
