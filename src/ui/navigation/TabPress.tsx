import { createContext, type ReactNode, type RefObject, useCallback, useMemo, useRef, useState } from 'react';
import { EmpyDefaultFunctionValue } from '@/core/enums';

/** What a tab's main list offers: a list scrolls to an offset, a scroll view to a place. */
export interface ScrollHandle {
  scrollToOffset?(to: { offset: number; animated: boolean }): void;
  scrollTo?(to: { y: number; animated: boolean }): void;
}

type ScrollRef = RefObject<ScrollHandle | null>;

interface TabPress {
  readonly tabRefs: Readonly<Record<string, ScrollRef>>;
  /** Each screen that owns a tab's main list hands it over under the tab's key; again and again is fine. */
  registerScrollRef(tab: string, ref: ScrollRef | null | undefined): void;
  /** Scrolls that list to its top. */
  onPressTab(tab: string): void;
}

export const TabPressContext = createContext<TabPress>({
  tabRefs: {},
  registerScrollRef: EmpyDefaultFunctionValue,
  onPressTab: EmpyDefaultFunctionValue,
});

export function TabPressProvider({ children }: { readonly children: ReactNode }) {
  const [tabRefs, setTabRefs] = useState<TabPress['tabRefs']>({});
  const latest = useRef(tabRefs);
  latest.current = tabRefs;

  const registerScrollRef = useCallback((tab: string, ref: ScrollRef | null | undefined) => {
    if (ref) setTabRefs((refs) => (refs[tab] === ref ? refs : { ...refs, [tab]: ref }));
  }, []);
  const onPressTab = useCallback((tab: string) => {
    const list = latest.current[tab]?.current;
    if (list?.scrollToOffset) list.scrollToOffset({ offset: 0, animated: true });
    else list?.scrollTo?.({ y: 0, animated: true });
  }, []);

  const value = useMemo(() => ({ tabRefs, registerScrollRef, onPressTab }), [tabRefs, registerScrollRef, onPressTab]);
  return <TabPressContext.Provider value={value}>{children}</TabPressContext.Provider>;
}
