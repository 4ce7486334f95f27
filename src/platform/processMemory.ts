/**
 * What stands in for a device's disk in Node: it outlives a reset of the modules, which is how a test starts the app
 * anew. Vitest gives each test file a fresh one.
 */
export function processMemory<T>(name: string): Map<string, T> {
  const holder = globalThis as unknown as Record<symbol, Map<string, T> | undefined>;
  const key = Symbol.for(`platform.${name}`);
  holder[key] ??= new Map();
  return holder[key];
}
