/*
 * Passes its children through unchanged, with no view around them.
 */
import type { AppRoot as Contract } from './types';

export const AppRoot: Contract = ({ children }) => children;
