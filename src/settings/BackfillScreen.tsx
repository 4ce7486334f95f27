import { facts } from '@/platform/facts';
import { ScreenTemplate } from '@/ui/ScreenTemplate';

/** A developer's page: no production build has it. */
export const isDubbedBackfillAvailable = !facts.facts.isProduction;

// not built yet: the accounts that may open the page.
export const canAccessDubbedBackfill = (_email: string | null | undefined): boolean => false;

// not built yet: reads the dubbed streams of all talks anew.
export const UserDubbedBackfillConnected = () => <ScreenTemplate testID="UserDubbedBackfill" />;
