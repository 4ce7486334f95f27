import { page } from '../page';

/** As the device's own key does it. */
export const pressBack = (): void => {
  page?.document.body.dispatchEvent(new KeyboardEvent('keyup', { key: 'Escape', bubbles: true }));
};
