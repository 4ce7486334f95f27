import { type Ref, useCallback, useImperativeHandle, useRef } from 'react';
import type { ScrollView, ScrollViewProps, View } from 'react-native';

export interface FollowBottomProps {
  /**
   * Within how many pixels of its end the content stays at the end while the visible area shrinks; 0 never. Content that
   * nobody has scrolled stays at its top.
   */
  readonly persistScrollPositionFromBottom?: number;
}

interface ScrollRecord {
  /** Height of the visible area when it was first laid out. */
  viewHeight: number;
  lastViewHeight: number;
  contentHeight: number;
  maxOffsetY: number;
  offsetY: number;
  /** Where the following of the end began; 0 while it does not follow. */
  autoScrollingFrom: number;
}

export const createScrollRecord = (): ScrollRecord => ({
  viewHeight: 0,
  lastViewHeight: 0,
  contentHeight: 0,
  maxOffsetY: 0,
  offsetY: 0,
  autoScrollingFrom: 0,
});

function updateBound(record: ScrollRecord): void {
  if (record.contentHeight && record.viewHeight) {
    record.maxOffsetY = Math.max(0, record.contentHeight - record.viewHeight);
  }
}

export function takeContentHeight(record: ScrollRecord, height: number): void {
  record.contentHeight = height;
  updateBound(record);
}

/** Takes a new height of the visible area; true when the content has to move to its end. */
export function takeViewHeight(record: ScrollRecord, height: number, fromBottom: number): boolean {
  if (record.viewHeight === 0) {
    record.viewHeight = height;
    record.lastViewHeight = height;
  }
  updateBound(record);
  if (fromBottom === 0 || record.maxOffsetY <= 0) return false;
  const hasShrunk = record.lastViewHeight > height;
  record.lastViewHeight = height;
  if (!hasShrunk) {
    record.autoScrollingFrom = 0;
    return false;
  }
  const isAtEnd = record.offsetY > 0 && record.maxOffsetY - record.offsetY <= fromBottom;
  if (!record.autoScrollingFrom && !isAtEnd) return false;
  record.autoScrollingFrom ||= record.offsetY;
  return true;
}

type ScrollEvents = Pick<ScrollViewProps, 'onScroll' | 'onLayout'>;

/** Scrolling changes a record, never state: no scroll draws the screen anew. */
export function useFollowBottom({
  persistScrollPositionFromBottom: fromBottom = 0,
  onScroll,
  onLayout,
  ref,
}: FollowBottomProps & ScrollEvents & { readonly ref?: Ref<ScrollView & View> }) {
  const record = useRef(createScrollRecord()).current;
  const scrollView = useRef<ScrollView & View>(null);
  useImperativeHandle(ref, () => scrollView.current as ScrollView & View);

  return {
    ref: scrollView,
    onLayout: useCallback<NonNullable<ScrollEvents['onLayout']>>(
      (event) => {
        onLayout?.(event);
        if (takeViewHeight(record, event.nativeEvent.layout.height, fromBottom)) scrollView.current?.scrollToEnd();
      },
      [onLayout, record, fromBottom],
    ),
    onContentSizeChange: useCallback((_width: number, height: number) => takeContentHeight(record, height), [record]),
    onScroll: useCallback<NonNullable<ScrollEvents['onScroll']>>(
      (event) => {
        onScroll?.(event);
        if (fromBottom === 0) return;
        record.offsetY = event.nativeEvent.contentOffset.y;
        record.contentHeight = event.nativeEvent.contentSize.height;
      },
      [onScroll, record, fromBottom],
    ),
  };
}
