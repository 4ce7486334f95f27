import { readFile } from 'node:fs/promises';
import { escapeMarkup } from '../http/escapeMarkup';
import { SAMPLE_ACCOUNTS } from '../world/accounts';

/** The page with a phone around the app, and the accounts to try it with. */
export async function handsetPage(): Promise<string> {
  const accounts = SAMPLE_ACCOUNTS.map(({ email, password, note }) => {
    const lines = [email, password ?? ''].filter(Boolean).map((line) => `<button type="button">${line}</button>`);
    return `<li>${lines.join('')}${escapeMarkup(note)}</li>`;
  });
  const page = await readFile(new URL('./handset.html', import.meta.url), 'utf8');
  return page.replace('<!-- accounts -->', accounts.join(''));
}
