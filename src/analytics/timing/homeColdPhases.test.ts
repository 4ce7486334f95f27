/*
 * Sets the recorder's clock by hand and compares all it emitted at the end, so a call that should
 * be ignored would show up there.
 */
import { expect, test } from 'vitest';
import { type ColdPhasesRecord, createHomeColdPhases } from './homeColdPhases';

test('the first mark of each phase counts, between a start and its end', () => {
  const records: ColdPhasesRecord[] = [];
  let now = 5;
  const phases = createHomeColdPhases({
    now: () => now,
    emit: (record) => void records.push(record),
    enabled: true,
  });
  phases.mark('home_focused');
  phases.start(10);
  phases.mark('app_first_render'); // the clock went back
  now = 30.6;
  // 30.6 less the origin 10 is 20.6, rounded to 21.
  phases.mark('startup_started');
  now = 50;
  phases.mark('startup_started');
  phases.complete('success', 60);
  phases.complete('success', 70);
  phases.start(80);
  // 79 lies before the origin 80, so the record closes unsent.
  phases.complete('error', 79);
  expect(records).toEqual([
    {
      measurement_version: 1,
      start_boundary: 'js_instrumentation_entry',
      outcome: 'success',
      duration_ms: 50,
      offsets_ms: { startup_started: 21 },
    },
  ]);
});
