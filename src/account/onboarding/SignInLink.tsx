// not built yet: the link that skips signing in, or that leads to it.

export interface SignInLinkProps {
  /** Offers to go on without an account instead of signing in. */
  readonly unauthenticated?: boolean;
  readonly canGoBack?: boolean;
  readonly onBeforeNavigate?: () => void;
}

export const SignInLink = (_props: SignInLinkProps) => null;
