/** Tells at the console how a change set comes in. All writers share one count. */

const colour = (code: number, text: string) => `\u001b[${code}m${text}\u001b[0m`;
const TAG = colour(32, '[Sync]');
const PERCENT_STEP = 20;

const state = {
  tablesProcessed: 0,
  totalRecords: 0,
  startTime: 0,
  errors: [] as string[],
  totalTables: 0,
  lastReportedPercent: 0,
};

// By hand: the first number that the browser formats holds up the page for longer than a frame.
const records = () => String(state.totalRecords).replace(/\B(?=(\d{3})+$)/g, ',');
const seconds = () => ((Date.now() - state.startTime) / 1000).toFixed(1);

/**
 * Has to come before the other calls, since the percentages are shares of `totalTables` and the
 * seconds count from here. The one shared object is refilled, and the errors get a new array, so
 * that nothing of an earlier sync is counted again.
 */
export function startSync(totalTables: number): void {
  Object.assign(state, {
    tablesProcessed: 0,
    totalRecords: 0,
    startTime: Date.now(),
    errors: [],
    totalTables,
    lastReportedPercent: 0,
  });
  console.log(`${TAG} 🔄 Starting database sync...`);
}

export function logTableComplete(recordCount: number): void {
  state.tablesProcessed++;
  state.totalRecords += recordCount;
  const { tablesProcessed: done, totalTables: total } = state;
  const share = Math.floor((done / total) * 100);
  const percent = share - (share % PERCENT_STEP);
  // Of 7 tables the second gives 28, told as 20. The third gives 42, cut to 40, which is told; the
  // fourth gives 57, cut to 40 again, and stays silent. 100 is left to `endSync`.
  if (percent <= state.lastReportedPercent || percent >= 100) return;
  state.lastReportedPercent = percent;
  console.log(`${TAG} 📊 Progress: ${percent}% (${done}/${total} tables, ${records()} records) - ${seconds()}s`);
}

export function logSyncError(context: string, error: unknown): void {
  const message = error instanceof Error ? error.message : String(error);
  // Kept for the number that `endSync` tells; the text itself goes out at once.
  state.errors.push(`${context}: ${message}`);
  console.error(`${TAG} ${colour(31, `❌ ${context}:`)} ${message}`);
}

export function endSync(): void {
  console.log(`${TAG} ✅ Completed: ${state.tablesProcessed} tables, ${records()} records in ${seconds()}s`);
  if (state.errors.length > 0) console.log(`${TAG} ${colour(33, `⚠️ ${state.errors.length} errors occurred`)}`);
}
