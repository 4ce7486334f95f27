/*
 * Plays the marketing SDK in a browser by sending its calls to the server at HOSTS.sdk. An
 * operation first passes begin, which records it and may reject it, and then asks for or replaces
 * the profile variables, or reports itself through tell. The requests share the user's email,
 * which setUserEmail keeps in localStorage under USER_KEY.
 */
import { facts } from '../facts';
import { HOSTS } from '../hosts';
import { page } from '../page';
import { overrideOf, passFault, recordCall } from '../testConsole';
import type { Marketing } from './types';

/** The SDK remembers its user over restarts. */
const USER_KEY = 'platform.marketing.user';

const variablesOf = (email: string) => `${HOSTS.sdk}/marketing/variables?email=${encodeURIComponent(email)}`;

/** `?marketing=off` in the page's address stands for an app that has not started the SDK. */
const isStarted = page !== undefined && overrideOf('marketing') !== 'off';

/**
 * The call is recorded before the check, so one that is rejected as not started still shows up in
 * the record.
 */
async function begin(operation: keyof Marketing, ...args: readonly unknown[]): Promise<void> {
  recordCall('marketing', operation, args);
  if (!isStarted) throw new Error(`startEngine must be called before ${operation}`);
  await passFault('marketing', operation);
}

/**
 * Without a body this is a plain GET. fetch also fulfils for an error status, hence the check of
 * ok.
 */
async function ask(url: string, body?: unknown): Promise<Response> {
  const request = { method: 'POST', headers: { 'Content-Type': 'application/json' }, body: JSON.stringify(body) };
  const answer = await fetch(url, body === undefined ? undefined : request);
  if (!answer.ok) throw new Error(`The marketing service answered ${answer.status}`);
  return answer;
}

const tell = (operation: keyof Marketing, record: object) =>
  ask(`${HOSTS.sdk}/marketing`, { operation, user: localStorage.getItem(USER_KEY), ...record });

export const marketing = {
  async getProfileVariables() {
    await begin('getProfileVariables');
    const email = localStorage.getItem(USER_KEY);
    return email ? (await ask(variablesOf(email))).json() : null;
  },
  async setProfileVariables(variables) {
    await begin('setProfileVariables', variables);
    const email = localStorage.getItem(USER_KEY);
    if (email) await ask(variablesOf(email), variables);
  },
  async setUserId(id) {
    await begin('setUserId', id);
    await tell('setUserId', { id });
  },
  async setUserEmail(email) {
    await begin('setUserEmail', email);
    // Stored before tell reads it, so the report already names the new user.
    localStorage.setItem(USER_KEY, email);
    await tell('setUserEmail', { email });
  },
  async logRegistrationEvent(userId) {
    await begin('logRegistrationEvent', userId);
    // After an empty id the report carries a null user, and getProfileVariables answers null
    // without a request.
    if (!userId) localStorage.removeItem(USER_KEY);
    await tell('logRegistrationEvent', { userId });
  },
  async trackPageview(url, tags) {
    await begin('trackPageview', url, tags);
    await tell('trackPageview', { url, tags });
  },
  async getDeviceId() {
    await begin('getDeviceId');
    return facts.uniqueId();
  },
} satisfies Marketing;
