import { page } from '../page';
import { passFault } from '../testConsole';
import type { Cookies } from './types';

export const cookies: Cookies = {
  async clear() {
    try {
      await passFault('cookies', 'clear');
      // Hidden from the page, and each with a path of its own: only their server can drop them.
      if (page) await fetch('/~cookies', { method: 'DELETE' });
    } catch {
      // Out of reach: they stay.
    }
  },
};
