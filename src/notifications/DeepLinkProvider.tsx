import type { ReactNode } from 'react';

// not built yet: keeps the link that waits to be opened.
export const DeepLinkProvider = ({ children }: { readonly children: ReactNode }): ReactNode => children;
