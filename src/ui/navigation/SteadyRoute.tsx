import { NavigationRouteContext } from '@react-navigation/native';
import { type ReactNode, useContext, useRef } from 'react';
import { type AnyRoute, SteadyRouteContext } from '@/ui/theme';

/** Noted in the route for others; nothing within the screen asks for it. */
const NOTED = 'statusBarHidden';

function isSame(a: AnyRoute['params'] = {}, b: AnyRoute['params'] = {}): boolean {
  return Object.keys({ ...a, ...b }).every((name) => name === NOTED || a[name] === b[name]);
}

/**
 * Shows the content of a screen its route only as far as that says something new. Every text reads its theme from the
 * route: without this a long page is drawn anew in the middle of a scroll, and each time its tab is pressed.
 */
export function SteadyRoute({ children }: { readonly children: ReactNode }) {
  const route = useContext(NavigationRouteContext) as AnyRoute | undefined;
  const steady = useRef(route);
  if (steady.current?.key !== route?.key || !isSame(steady.current?.params, route?.params)) steady.current = route;
  return <SteadyRouteContext.Provider value={steady.current}>{children}</SteadyRouteContext.Provider>;
}
