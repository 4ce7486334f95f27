import { useEffect } from 'react';
import { useUserStore } from '@/account/stores/user';
import { ScreenToCome } from '@/ui/ScreenToCome';

// not built yet: the choice of topics; until then it lets the user in without an account.
export function Topics() {
  useEffect(() => useUserStore.getState().useAppUnauthenticated(), []);
  return <ScreenToCome title="topics.title" testID="TopicsScreen" />;
}
