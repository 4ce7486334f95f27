import { createSource } from '@/platform/observable';
import { type AppTheme, appThemeConnection } from '@/ui/connections';

/** The gallery's own choice of theme, in place of the user's setting. */
export const galleryTheme = createSource<AppTheme>('dark');
appThemeConnection.connect(galleryTheme);
