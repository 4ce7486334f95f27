/**
 * How views in the browser tell their place (`onLayout`). The library's own way asks all views around them for theirs as
 * well, some hundred questions for each row of a list.
 */
import { type RefObject, useLayoutEffect } from 'react';
import type { LayoutChangeEvent, LayoutRectangle } from 'react-native';

type Listener = (event: LayoutChangeEvent) => void;

const listeners = new WeakMap<Element, Listener>();

/** Within the element around it. Nearly always that is the one from which a browser counts anyway. */
function placeOf(node: HTMLElement): LayoutRectangle {
  const { offsetParent, offsetLeft, offsetTop, offsetWidth: width, offsetHeight: height, parentElement } = node;
  if (offsetParent && offsetParent === parentElement) {
    const { clientLeft, clientTop, scrollLeft, scrollTop } = offsetParent;
    return { x: offsetLeft + clientLeft - scrollLeft, y: offsetTop + clientTop - scrollTop, width, height };
  }
  const [own, around] = [node.getBoundingClientRect(), parentElement?.getBoundingClientRect()];
  return { x: own.x - (around?.x ?? 0), y: own.y - (around?.y ?? 0), width, height };
}

function tell(target: Element, layout: LayoutRectangle): void {
  if (!target.isConnected) return;
  const nativeEvent = { layout, target };
  listeners.get(target)?.({ nativeEvent, timeStamp: Date.now() } as unknown as LayoutChangeEvent);
}

const observer =
  typeof ResizeObserver === 'undefined'
    ? undefined
    : // Whoever hears of it may change the page, which an observer must not do at once. The places are read here, where
      // the browser has just worked them out.
      new ResizeObserver((entries) => {
        for (const { target } of entries) setTimeout(tell, 0, target, placeOf(target as HTMLElement));
      });

export default function useElementLayout(ref: RefObject<Element | null>, onLayout?: Listener | null): void {
  useLayoutEffect(() => {
    if (ref.current && onLayout) listeners.set(ref.current, onLayout);
  }, [ref, onLayout]);

  const isHeard = Boolean(onLayout);
  useLayoutEffect(() => {
    const node = ref.current;
    if (!node || !isHeard) return;
    observer?.observe(node);
    return () => {
      listeners.delete(node);
      observer?.unobserve(node);
    };
  }, [ref, isHeard]);
}
