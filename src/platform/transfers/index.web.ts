import { connectivity } from '../connectivity';
import { openFile } from '../files/privateFolder';
import { loadFetched } from './fetched';
import { createTransfers, type Part } from './transfer';

const load = loadFetched(async (file, from) => {
  const handle = await openFile(file, { create: true });
  const writer = await handle.createWritable({ keepExistingData: from > 0 });
  await writer.seek(from);
  return writer;
});

/** The test console's flight mode has to end what the browser itself would let go on. */
async function loadWhileOnline(part: Part): Promise<number> {
  const flight = new AbortController();
  const follow = () => {
    if (connectivity.current().isConnected === false) flight.abort(new TypeError('No network'));
  };
  const unfollow = connectivity.subscribe(follow);
  follow();
  try {
    return await load({ ...part, signal: AbortSignal.any([part.signal, flight.signal]) });
  } finally {
    unfollow();
  }
}

export const transfers = createTransfers(loadWhileOnline);
