import { page } from './page';

/** Starts the app anew. */
export async function restart(_reason: string): Promise<void> {
  page?.location.reload();
}
