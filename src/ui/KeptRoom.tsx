import { useState } from 'react';
import { type LayoutChangeEvent, useWindowDimensions, View, type ViewProps } from 'react-native';
import { useIsLookedAt } from './navigation/useIsLookedAt';

export interface KeptRoomProps extends ViewProps {
  /** How high the content usually is, in points. */
  readonly usualHeight: number;
  /** Whether it is known what the content is, also where that is nothing. */
  readonly isKnown: boolean;
}

interface Look {
  readonly isLookedAt: boolean;
  readonly windowWidth: number;
  /** The least height that keeps everything below in its place. */
  readonly height: number;
}

/**
 * Keeps the room of what comes late, so that nothing below moves when it comes, or when it turns out that there is none.
 * From then on the room stays as high as it has been, until the page is left or turned.
 */
export function KeptRoom({ usualHeight, isKnown, style, onLayout, ...props }: KeptRoomProps) {
  const isLookedAt = useIsLookedAt();
  const { width: windowWidth } = useWindowDimensions();
  const begin = (): Look => ({ isLookedAt, windowWidth, height: isKnown ? 0 : usualHeight });
  const [kept, setLook] = useState(begin);
  const isNewLook = (isLookedAt && !kept.isLookedAt) || windowWidth !== kept.windowWidth;
  const look = isNewLook ? begin() : kept;
  if (isNewLook || isLookedAt !== kept.isLookedAt) setLook({ ...look, isLookedAt });

  const keep = (event: LayoutChangeEvent) => {
    const { height } = event.nativeEvent.layout;
    setLook((now) => (height > now.height ? { ...now, height } : now));
    onLayout?.(event);
  };
  return <View {...props} style={[style, { minHeight: look.height }]} onLayout={keep} />;
}
