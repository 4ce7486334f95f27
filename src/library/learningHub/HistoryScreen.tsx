/*
 * Chooses what the first Library page shows and whether a sign-in tray lies over it. English, or
 * an empty history, leads to recommendations; otherwise the plain history list shows. The tray
 * appears for somebody signed out, and in English also for a signed-in user whose session looks
 * incomplete or was skipped by the service. Dismissals are stored under a key for each case, so
 * the tray waits until both the stored dismissals and the key are known.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useUserStore } from '@/account/stores/user';
import { useAppLocale } from '@/i18n/LocaleProvider';
import { digest } from '@/platform/digest';
import { Background } from '@/ui/navigation/Background';
import { NotAuthedTray } from '../NotAuthedTray';
import { isSessionCookieComplete, useNotAuthedTrayStore } from '../notAuthedTrayStore';
import { HistoryList } from './HistoryList';
import { RecommendedTalksWithContents } from './RecommendedTalks';
import { useLearningHubStore } from './store';
import { useAccountKey } from './useLearningHub';

const ANONYMOUS = 'anonymous';

/** Whom a dismissed request to sign in again belongs to; undefined until it is known. Never holds the token itself. */
function useReauthKey(): string | undefined {
  const profileId = useUserStore(({ profile }) => profile?.id);
  const token = useUserStore((user) => user.accessToken);
  // Keeps the token beside its digest, so that a result for an earlier token is recognised and not
  // used for the present one.
  const [digested, setDigested] = useState<{ readonly token: string; readonly text: string }>();
  // A profile id makes the better key, so the token is digested only while there is none.
  const isNeeded = profileId === undefined && Boolean(token);
  useEffect(() => {
    if (!isNeeded || !token) return;
    let isCurrent = true;
    digest(token).then(
      (text) => isCurrent && setDigested({ token, text }),
      () => isCurrent && setDigested({ token, text: 'unknown' }),
    );
    return () => {
      isCurrent = false;
    };
  }, [isNeeded, token]);
  // Profile 42 gives reauth:42. Without a profile the digest serves, and until it is ready the key
  // is undefined, which keeps the tray away; a failed digest ends in the text "unknown" rather
  // than in waiting.
  if (profileId !== undefined) return `reauth:${profileId}`;
  if (!token) return 'reauth:unknown';
  return digested?.token === token ? `reauth:${digested.text}` : undefined;
}

const { persist } = useNotAuthedTrayStore;

const useIsTrayStoreRead = (): boolean => {
  // The function itself is passed, so React calls it for the first drawing only.
  const [isRead, setRead] = useState(persist.hasHydrated);
  useEffect(() => {
    // Asked again because reading may have finished between the first drawing and this effect, and
    // the listener would then wait in vain. Otherwise the unsubscribe function becomes the
    // effect's cleanup.
    if (persist.hasHydrated()) setRead(true);
    else return persist.onFinishHydration(() => setRead(true));
  }, []);
  return isRead;
};

/** The first page of the Library: what was watched, and in English what one has learned. */
export function HistoryScreen() {
  const offersLearningHub = useAppLocale() === 'en';
  const isAuthenticated = useUserStore((user) => user.isAuthenticated);
  const hasHistory = useUserStore((user) => user.historyList.length > 0);
  const isCookieComplete = useUserStore((user) => isSessionCookieComplete(user.cookie));
  const accountKey = useAccountKey();
  // A status left by another account counts as pending, so its "skipped" can't ask this user to
  // sign in again.
  const status = useLearningHubStore(({ hubData }) =>
    hubData.allTimeAccountKey === accountKey ? hubData.allTimeStatus : 'pending',
  );
  const reauthKey = useReauthKey();
  const isTrayStoreRead = useIsTrayStoreRead();
  // The cookie may be complete here, and the service no longer know it.
  const wantsReauth = offersLearningHub && isAuthenticated && (!isCookieComplete || status === 'skipped');
  const isSessionKnown = isCookieComplete && status === 'resolved';
  // Signed out, wantsReauth is false and the anonymous key applies.
  const dismissKey = wantsReauth ? reauthKey : ANONYMOUS;

  // Waits for the stored dismissals before clearing any. Being signed in is enough to clear the
  // anonymous one; that of the account goes only when the cookie is complete and the figures have
  // resolved.
  useEffect(() => {
    if (!isTrayStoreRead || !isAuthenticated) return;
    const { clear } = useNotAuthedTrayStore.getState();
    clear(ANONYMOUS);
    if (isSessionKnown && reauthKey) clear(reauthKey);
  }, [isTrayStoreRead, isAuthenticated, isSessionKnown, reauthKey]);

  // Undefined means no tray at all: for a signed-in user with nothing to ask, and while the stored
  // dismissals or the digest are pending.
  const trayKey = isTrayStoreRead && (!isAuthenticated || wantsReauth) ? dismissKey : undefined;
  // Until it is answered the tray takes all touches, so a keyboard and a screen reader find it alone as well.
  const isAsked = useNotAuthedTrayStore(({ dismissed }) => trayKey !== undefined && !dismissed[trayKey]);

  return (
    <View style={styles.page}>
      <Background isBehind={isAsked}>
        {offersLearningHub || !hasHistory ? (
          <RecommendedTalksWithContents offersLearningHub={offersLearningHub} />
        ) : (
          <HistoryList />
        )}
      </Background>
      {trayKey && <NotAuthedTray dismissKey={trayKey} {...(wantsReauth && REAUTH_TEXTS)} />}
    </View>
  );
}

const REAUTH_TEXTS = { headerKey: 'library.history.reauthTitle', bodyKey: 'library.history.reauthBody' } as const;

const styles = StyleSheet.create({ page: { flex: 1 } });
