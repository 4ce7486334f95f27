import type { AccountLookup } from '@/account/stores/userTypes';

// not built yet: the auth service.
const notThere = (): Promise<never> => Promise.reject(new Error('The auth client is not built yet'));

/** Whether an account exists for the address, and how it signs in. Rejects when the service gives no answer. */
export const lookUp = (_email: string): Promise<AccountLookup> => notThere();

/** Asks for an e-mail that leads to a new password. */
export const createPasswordResetRequest = (_email: string): Promise<true> => notThere();
