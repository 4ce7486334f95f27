/**
 * Maintains one super property, a list merged from what was stored before and what this session
 * records. The stored list is read once, by the first step that needs it, and then held in memory.
 * Both methods queue their steps on one promise chain, so writes never overlap, and each write
 * carries the whole list.
 */
export const EXPERIMENTS_LIST_PROPERTY = 'experiments_list';
/** Experiments that ended; nobody is counted among their users any more. */
export const RETIRED_EXPERIMENT_KEYS: readonly string[] = ['vykApp-genuinShortsTest'];

const SEPARATOR = ':';

type SuperProperties = Readonly<Record<string, unknown>>;

export interface ExperimentsListRegistry {
  /** Fulfils once the list with this exposure, or with a later one, was written. Never fails. */
  record(key: string, value: unknown): Promise<void>;
  /** Writes the stored list anew when it names a retired experiment. */
  purgeRetired(): Promise<void>;
}

/**
 * Accepts an array, an array as JSON text, or plain text with commas. JSON that holds something
 * else counts as empty; only text that does not parse is split, so `c:on,a:2` gives two entries.
 */
function listOf(stored: unknown): readonly unknown[] {
  if (Array.isArray(stored)) return stored;
  if (typeof stored !== 'string' || !stored) return [];
  try {
    const parsed: unknown = JSON.parse(stored);
    return Array.isArray(parsed) ? parsed : [];
  } catch {
    return stored.split(',');
  }
}

function parseStoredEntries(stored: unknown): Map<string, string> {
  const entries = new Map<string, string>();
  for (const entry of listOf(stored)) {
    // The first separator ends the key, so a value may contain more of them. An end of 0 means an
    // empty key and -1 none at all; both are skipped.
    const end = typeof entry === 'string' ? entry.indexOf(SEPARATOR) : -1;
    if (typeof entry === 'string' && end > 0) entries.set(entry.slice(0, end), entry.slice(end + 1));
  }
  return entries;
}

function serialize(entries: ReadonlyMap<string, string>): string[] {
  const sorted = [...entries].sort(([a], [b]) => (a < b ? -1 : 1));
  return sorted.map(([key, value]) => key + SEPARATOR + value);
}

/** Keeps one sorted list of all experiments that the user was ever in, as "key:value" texts. */
export function createExperimentsListRegistry(
  read: () => Promise<SuperProperties>,
  write: (properties: SuperProperties) => unknown,
  reportError: (error: unknown) => void = () => {},
  retiredKeys: readonly string[] = [],
): ExperimentsListRegistry {
  const session = new Map<string, string>();
  let stored: Promise<Map<string, string>> | undefined;
  let isStoredDirty = false;
  let chain = Promise.resolve();

  const report = (error: unknown) => {
    try {
      reportError(error);
    } catch {
      // Nobody is left to tell.
    }
  };

  const readStored = async (): Promise<Map<string, string>> => {
    try {
      const entries = parseStoredEntries((await read())[EXPERIMENTS_LIST_PROPERTY]);
      // delete returns true only for a key that was there, so a list without retired keys causes
      // no write.
      for (const key of retiredKeys) if (entries.delete(key)) isStoredDirty = true;
      return entries;
    } catch (error) {
      report(error);
      return new Map();
    }
  };
  const hydrate = () => {
    stored ??= readStored();
    return stored;
  };

  const writeMerged = async () => {
    // The session is spread last, so its value wins over a stored one for the same key.
    const merged = new Map([...(await hydrate()), ...session]);
    await write({ [EXPERIMENTS_LIST_PROPERTY]: serialize(merged) });
    // Reached only after a successful write; after a failed one the next purge tries again.
    isStoredDirty = false;
  };

  const append = (step: () => Promise<void>): Promise<void> => {
    // The catch keeps the chain fulfilled, otherwise one failed step would block all later ones.
    chain = chain.then(step).catch(report);
    return chain;
  };

  return {
    record(key, value) {
      if (key.includes(SEPARATOR)) {
        report(new Error(`experiments_list: refusing experiment key containing ':': ${key}`));
        return Promise.resolve();
      }
      // Set at once, not in the queued step, so a write that is still waiting already includes
      // this value.
      session.set(key, String(value));
      return append(writeMerged);
    },
    purgeRetired: () =>
      append(async () => {
        await hydrate();
        if (isStoredDirty) await writeMerged();
      }),
  };
}
