import { page } from '../page';
import type { Press } from './types';

/** A browser reports a click after every drag that ends where it began. Keys make clicks too: those count as none. */
const swallow = (event: MouseEvent) => {
  if (event.detail > 0) event.stopPropagation();
};

export const press: Press = {
  cancel() {
    // The button under the finger stops looking pressed, as when the window loses its focus.
    page?.dispatchEvent(new Event('blur'));
    page?.addEventListener('click', swallow, { capture: true });
    page?.addEventListener('pointerdown', () => page?.removeEventListener('click', swallow, { capture: true }), {
      capture: true,
      once: true,
    });
  },
};
