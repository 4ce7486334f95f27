import { reloadAppAsync } from 'expo';
import { keyValue } from './keyValue';

const MARK = 'platform.restarted';

/** Starts the app's JavaScript anew. The system takes it for the same start, so a mark tells the difference. */
export async function restart(reason: string): Promise<void> {
  await keyValue.set(MARK, '1').catch(() => {});
  await reloadAppAsync(reason);
}

/** Whether this start is such a restart; to be asked once. */
export async function wasRestarted(): Promise<boolean> {
  const mark = await keyValue.get(MARK);
  if (mark) await keyValue.remove(MARK);
  return mark !== null;
}
