import { expo } from '../../../app.json';
import { channel } from '../channel';
import { overrideOf, passFault } from '../testConsole';
import type { Facts, FactsFacility } from './types';

const UNIQUE_ID_KEY = 'platform.uniqueId';

const constants: Facts = {
  version: expo.version,
  buildNumber: String(expo.android.versionCode),
  applicationId: expo.android.package,
  isProduction: channel === 'production',
  isStaging: channel === 'staging',
  isEndToEndTest: channel === 'test',
  isTablet: false,
  os: 'android',
  apiLevel: 35,
  osVersion: '15',
  osName: 'Android',
  model: 'Browser',
  manufacturer: 'VYK',
  brand: 'vyk',
};

/** Each fact as the page's address has it (`/app?isTablet=true&apiLevel=28`), else the constant. */
function withOverrides(facts: Facts): Facts {
  const entries = Object.entries(facts).map(([name, constant]) => {
    const text = overrideOf(name);
    if (text === undefined) return [name, constant];
    if (typeof constant === 'boolean') return [name, text === 'true'];
    return [name, typeof constant === 'number' ? Number(text) : text];
  });
  return Object.fromEntries(entries);
}

function readUniqueId(): string {
  const stored = overrideOf('uniqueId') ?? globalThis.localStorage?.getItem(UNIQUE_ID_KEY);
  if (stored) return stored;
  const id = crypto.randomUUID();
  globalThis.localStorage?.setItem(UNIQUE_ID_KEY, id);
  return id;
}

let id: string | undefined;

export const facts = {
  facts: withOverrides(constants),
  async uniqueId() {
    id ??= readUniqueId();
    return id;
  },
  async deviceName() {
    await passFault('facts', 'deviceName');
    return overrideOf('deviceName') ?? 'VYK in a browser';
  },
  async ipAddress() {
    await passFault('facts', 'ipAddress');
    return overrideOf('ipAddress') ?? '192.0.2.7';
  },
} satisfies FactsFacility;
