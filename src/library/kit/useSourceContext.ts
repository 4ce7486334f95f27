import { useRouteOrNull } from '@/ui/theme';

/** The page's name in reports on what was opened from it. */
export const useSourceContext = (): string => String(useRouteOrNull()?.params?.contentDiscoveryPageType ?? '');
