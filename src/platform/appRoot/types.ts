import type { ReactNode } from 'react';

/**
 * The app's outermost view: fills the screen, lays out in the direction in force and gives everything inside
 * the insets of the screen.
 */
export type AppRoot = (props: { readonly children: ReactNode }) => ReactNode;
