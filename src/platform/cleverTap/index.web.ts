import { HOSTS } from '../hosts';
import { page } from '../page';
import { recordCall } from '../testConsole';
import type { CleverTap } from './types';

/** Each call of the SDK goes to the service as one JSON record; a lost one is lost. */
function send(operation: string, record: Readonly<Record<string, unknown>>): void {
  if (!page) return;
  fetch(`${HOSTS.sdk}/clevertap`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ operation, ...record }),
  }).catch(() => {});
}

export const cleverTap = {
  recordEvent(name, properties) {
    recordCall('cleverTap', 'recordEvent', [name, properties]);
    send('recordEvent', { name, properties });
  },
} satisfies CleverTap;
