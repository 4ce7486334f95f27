import { hostingPage } from '@/platform/hostingPage';
import { HOSTS } from '@/platform/hosts';

export interface AuthConfig {
  authBaseUrl: string;
  devicesBaseUrl: string;
  /** Tells the service which product asks, for example "vyk.app/talks@www". */
  context?: string;
  /** Asked once after every sign-in, so that other sites know the session too. */
  sessionInitUrls: readonly string[];
  /** Where the link in the e-mail that follows a sign-up leads. */
  emailReturnUrl: string | (() => string);
  /** Credentials go to the devices service; otherwise to a web session, for pages of the maker's own sites. */
  useDevicesCredentials: boolean;
}

const CONTEXT = /^[a-z\d-]{2,}\.[a-z\d\-/]+(?:@[a-z\d.-]+)?$/;

const DEFAULTS: Readonly<AuthConfig> = {
  authBaseUrl: HOSTS.auth,
  devicesBaseUrl: HOSTS.devices,
  sessionInitUrls: [],
  emailReturnUrl: () =>
    `${hostingPage.origin()}/users/auth/vyk_oauth2?redirect=${encodeURIComponent(hostingPage.address())}`,
  useDevicesCredentials: false,
};

let current: Partial<AuthConfig> = { ...DEFAULTS };

export function getConfig<K extends keyof AuthConfig>(name: K): AuthConfig[K] {
  // Only `context` has no default, and may be absent.
  return current[name] ?? (DEFAULTS[name] as AuthConfig[K]);
}

/** The same for a field that may be an operation: its result then. */
export function getFunConfig(name: 'emailReturnUrl'): string {
  const value = getConfig(name);
  return typeof value === 'function' ? value() : value;
}

/** Changes the given fields; one given without a value goes back to its default. */
export function setConfig(changes: Partial<AuthConfig> = {}): void {
  if (changes.context && !CONTEXT.test(changes.context)) {
    console.warn(`[VYK Auth WebAPI] Discarding invalid context: "${changes.context}"`);
    delete changes.context;
  }
  current = { ...current, ...changes };
}

export function resetConfig(): void {
  current = { ...current, ...DEFAULTS };
}
