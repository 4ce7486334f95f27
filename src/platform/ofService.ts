/**
 * What an outside maker's service offers, or what stands in for it: a build without the service's identifier runs
 * without the service, and its log says so.
 */
export function ofService<Facility>(
  name: string,
  identifier: string | undefined,
  on: Facility,
  off: Facility,
): Facility {
  if (identifier) return on;
  console.info(`[${name}] stays off: this build has no identifier for it`);
  return off;
}
