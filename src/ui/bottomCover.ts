import { createContext, useContext } from 'react';

/**
 * How much of a screen's bottom the mini video player covers. The video session provides it to the screens below it;
 * a number of its own, so that screens draw anew only when the player comes or goes.
 */
export const BottomCoverContext = createContext(0);

export function useBottomContentPadding(): number {
  return useContext(BottomCoverContext);
}
