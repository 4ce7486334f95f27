/** The browser's window; absent where the modules are only loaded, as in tests without a page. */
export const page = typeof document === 'undefined' ? undefined : window;
