import { NavigationRouteContext } from '@react-navigation/native';
import { type ReactNode, useRef } from 'react';
import { useRouteOrNull } from '@/ui/theme';

/** Noted in the route for others; nothing within the screen asks for it. */
const NOTED = 'statusBarHidden';

type Params = Readonly<Record<string, unknown>> | undefined;

function isSame(a: Params = {}, b: Params = {}): boolean {
  return [...new Set([...Object.keys(a), ...Object.keys(b)])].every((name) => name === NOTED || a[name] === b[name]);
}

/**
 * Shows the content of a screen its route only as far as that says something new. Every text reads its theme from the
 * route: without this a long page is drawn anew in the middle of a scroll, and each time its tab is pressed.
 */
export function SteadyRoute({ children }: { readonly children: ReactNode }) {
  const route = useRouteOrNull();
  const steady = useRef(route);
  if (steady.current?.key !== route?.key || !isSame(steady.current?.params, route?.params)) steady.current = route;
  return <NavigationRouteContext.Provider value={steady.current}>{children}</NavigationRouteContext.Provider>;
}
