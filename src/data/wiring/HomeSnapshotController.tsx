// not built yet: runs the content sync and keeps the home screen's data prepared.
export function HomeSnapshotController() {
  return null;
}
