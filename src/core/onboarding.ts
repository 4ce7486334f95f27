import { create } from 'zustand';

/** The order of the first screens; frozen for one onboarding when the welcome screen is left. */
export const ONBOARD_WORKFLOW_VARIANT = {
  /** Welcome, topics, sign-in, home. */
  DEFAULT: 'DEFAULT',
  /** Welcome, sign-in, topics, home. */
  EARLIER_AUTH_OPTIONAL: 'EARLIER-AUTH-OPTIONAL',
  /** The same, without a way round the sign-in. */
  EARLIER_AUTH_REQUIRED: 'EARLIER-AUTH-REQUIRED',
} as const;
export type OnboardWorkflowVariant = (typeof ONBOARD_WORKFLOW_VARIANT)[keyof typeof ONBOARD_WORKFLOW_VARIANT];

const { DEFAULT, EARLIER_AUTH_OPTIONAL, EARLIER_AUTH_REQUIRED } = ONBOARD_WORKFLOW_VARIANT;

interface OnboardWorkflowState {
  readonly variant: OnboardWorkflowVariant | null;
  freeze(variant: OnboardWorkflowVariant): void;
  reset(): void;
}

export const useOnboardWorkflowStore = create<OnboardWorkflowState>()((set) => ({
  variant: null,
  freeze: (variant) => set({ variant }),
  reset: () => set({ variant: null }),
}));

export interface OnboardWorkflow {
  readonly variant: OnboardWorkflowVariant;
  readonly signInRequired: boolean;
}

/** What the value of the experiment means; anything unknown is the default. */
export function resolveOnboardWorkflow(value: unknown): OnboardWorkflow {
  switch (value) {
    case EARLIER_AUTH_OPTIONAL:
    case 'ACCOUNT-FIRST-OPTIONAL':
      return { variant: EARLIER_AUTH_OPTIONAL, signInRequired: false };
    case EARLIER_AUTH_REQUIRED:
    case 'ACCOUNT-FIRST-REQUIRED':
      return { variant: EARLIER_AUTH_REQUIRED, signInRequired: true };
    default:
      return { variant: DEFAULT, signInRequired: false };
  }
}

export type OnboardingRoute = 'TopicsScreen' | 'SignInScreen' | 'HomeScreen';

/** The screen after a step of the onboarding: "welcome", "signIn" or "topics". */
export function getNextOnboardingRoute(
  step: string,
  variant: OnboardWorkflowVariant | null | undefined,
  { isAuthenticated = false }: { readonly isAuthenticated?: boolean } = {},
): OnboardingRoute {
  const isAccountLast = variant === DEFAULT;
  switch (step) {
    case 'welcome':
      return isAccountLast ? 'TopicsScreen' : 'SignInScreen';
    case 'signIn':
      return isAccountLast ? 'HomeScreen' : 'TopicsScreen';
    case 'topics':
      return isAccountLast && !isAuthenticated ? 'SignInScreen' : 'HomeScreen';
    default:
      return 'HomeScreen';
  }
}
