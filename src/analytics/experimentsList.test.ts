/*
 * Checks the registry of experiments against a fake store: which stored shapes it can read, when
 * it drops retired keys and how it carries on after failures. Each test looks at the lists that
 * were really written.
 */
import { expect, it, vi } from 'vitest';
import { createExperimentsListRegistry } from './experimentsList';

/** An analytics client with a stored list. */
function setUp(stored?: unknown) {
  // Filled by successful writes only; a write mocked to reject leaves no trace here.
  const written: unknown[] = [];
  const reportError = vi.fn();
  const write = vi.fn(async ({ experiments_list }: Readonly<Record<string, unknown>>) => {
    written.push(experiments_list);
  });
  const read = vi.fn(async () => ({ experiments_list: stored }));
  return { written, reportError, write, read, ...createExperimentsListRegistry(read, write, reportError, ['old']) };
}

// In the second case `:x` has an empty key, `y` no colon and 7 is no text, so all three go, and
// the new value replaces `b:was`. In the fourth, `a:x:2` is split at its first colon into `a` and
// `x:2`.
it.each([
  ['nothing', undefined, ['b:new']],
  ['a list', ['c:1', ':x', 'y', 7, 'b:was'], ['b:new', 'c:1']],
  ['a list as JSON', '["c:1"]', ['b:new', 'c:1']],
  ['a text with commas', 'c:on,a:x:2', ['a:x:2', 'b:new', 'c:on']],
  ['other JSON', '{"c":1}', ['b:new']],
])('adds to %s', async (_, stored, expected) => {
  const registry = setUp(stored);
  await registry.record('b', 'new');
  expect(registry.written).toEqual([expected]);
});

// The second purge writes nothing although `read` would still return `old:1`: the list is held in
// memory and no longer marked as changed.
it('drops what is retired, and writes only for that', async () => {
  const registry = setUp(['old:1', 'a:2']);
  await registry.purgeRetired();
  await registry.purgeRetired();
  expect(registry.written).toEqual([['a:2']]);
  const clean = setUp(['a:2']);
  await clean.purgeRetired();
  expect(clean.written).toEqual([]);
});

// The write for `b` fails, yet its exposure is not lost: the session still holds it, so the write
// for `d` carries both.
it('goes on after a failed read, a failed write and a key that would break the list', async () => {
  const registry = setUp(['a:1']);
  registry.read.mockRejectedValueOnce(new Error('no storage'));
  registry.write.mockRejectedValueOnce(new Error('full'));
  await registry.record('b:c', 1);
  await registry.record('b', 1);
  await registry.record('d', true);
  expect(registry.written).toEqual([['b:1', 'd:true']]);
  expect(registry.reportError.mock.calls.map(([error]) => error.message)).toEqual([
    "experiments_list: refusing experiment key containing ':': b:c",
    'no storage',
    'full',
  ]);
});
