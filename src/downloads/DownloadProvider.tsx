import type { ReactNode } from 'react';

// not built yet: the downloads' queue; nothing is downloaded.
export const DownloadProvider = ({ children }: { readonly children: ReactNode }): ReactNode => children;
