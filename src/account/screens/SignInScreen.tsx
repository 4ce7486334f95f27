import { ScreenToCome } from '@/ui/ScreenToCome';

// not built yet: signing in.
export const SignInScreen = () => <ScreenToCome title="signIn.title" testID="SignInScreen" />;
