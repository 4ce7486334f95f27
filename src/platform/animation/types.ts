import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

export interface AnimationProps {
  /** A Bodymovin animation, as its JSON file holds it. */
  readonly source: object;
  readonly isLooping?: boolean;
  readonly style?: StyleProp<ViewStyle>;
  readonly onFailure?: (message: string) => void;
}

/** Plays a drawn animation as soon as it is shown. */
export type AnimationView = (props: AnimationProps) => ReactNode;
