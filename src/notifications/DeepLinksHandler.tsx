/*
 * Takes links from the system into the pending event that the context shares, and opens the one
 * waiting there once it can be handled. The first effect fills that place and the second empties
 * it. Both share `generation`, which goes up when a link arrives, when one is handled and on
 * cleanup; work begun under an older number gives way.
 */
import { useEffect, useRef } from 'react';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { links } from '@/platform/links';
import { useDeepLinks, useIsInside, useUserProfile } from './DeepLinkProvider';
import { processPendingEvent } from './openLink';
import { isMagellanPodcastUrl } from './podcastLinks';
import { isAppRoutableUrl } from './talkLinks';
import { decodeSailthruUrl, requestTrackedLink } from './trackedLinks';

function reportOddLaunch(initialUrl: unknown): void {
  const error = new Error('DeepLinksHandler initialUrl is NOT a string');
  const [component, method] = ['DeepLinksHandler', 'getInitialURL'];
  ErrorTracker.logError(error, {
    context: { error, component, method, componentAndMethod: `${component}.${method}`, initialUrl },
  });
}

/** Opens the links that start the app or arrive while it runs. Of two that overlap only the later one acts. */
export function DeepLinksHandler(): null {
  const { pendingEvent, setPendingEvent } = useDeepLinks();
  const profile = useUserProfile();
  const isInside = useIsInside();
  const generation = useRef(0);

  useEffect(() => {
    const atStart = generation.current;
    const take = (url: string) => {
      requestTrackedLink(url);
      setPendingEvent({ url });
    };
    links.initial().then(
      (url: unknown) => {
        // The first link is read asynchronously. If another has arrived or been handled meanwhile,
        // or the effect was cleaned up, the start link is out of date and dropped.
        if (generation.current !== atStart || !url) return;
        if (typeof url === 'string') take(url);
        else reportOddLaunch(url);
      },
      (error) => ErrorTracker.logError('DeepLinksHandler.getInitialURL', error),
    );
    const stop = links.subscribe((url) => {
      generation.current += 1;
      take(url);
    });
    return () => {
      generation.current += 1;
      stop();
    };
  }, [setPendingEvent]);

  useEffect(() => {
    if (!pendingEvent) return;
    const url = decodeSailthruUrl(pendingEvent.url);
    const isForApp = isAppRoutableUrl(url) || isMagellanPodcastUrl(url);
    // Links that aren't for the app don't wait. The event stays pending, and the effect runs again
    // when `isInside` changes.
    if (url !== null && isForApp && !isInside) return; // waits for whoever is about to enter
    generation.current += 1;
    // Clears the event only if it is still the one being handled; a newer link set meanwhile
    // stays.
    setPendingEvent((waiting) => (waiting === pendingEvent ? null : waiting));
    if (url === null) return;
    // Read after the increase above, so the check passed on holds until the next link raises the
    // number.
    const run = generation.current;
    void processPendingEvent({ ...pendingEvent, url }, profile, setPendingEvent, () => generation.current === run);
  }, [pendingEvent, profile, isInside, setPendingEvent]);
  return null;
}
