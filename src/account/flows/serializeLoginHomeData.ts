let latest: Promise<unknown> = Promise.resolve();

/** Writes of the shared home data at sign-in and sign-out, one after the other in the order they were asked for. */
export function serializeLoginHomeData<T>(task: () => Promise<T>): Promise<T> {
  const run = latest.then(task, task);
  latest = run.catch(() => {});
  return run;
}
