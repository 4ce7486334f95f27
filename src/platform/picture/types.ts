import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

export interface PictureProps {
  readonly uri?: string;
  /** A bundled picture (the value that `require` gives). */
  readonly asset?: number;
  readonly headers?: Readonly<Record<string, string>>;
  readonly fit?: 'cover' | 'contain' | 'fill' | 'none' | 'scale-down';
  readonly priority?: 'low' | 'normal' | 'high';
  readonly fadeMs?: number;
  readonly style?: StyleProp<ViewStyle>;
  readonly accessibilityLabel?: string;
  readonly testID?: string;
  readonly onLoad?: (size: { readonly width: number; readonly height: number }) => void;
  /** Always with a text that says what went wrong. */
  readonly onError?: (message: string) => void;
}

export type Picture = (props: PictureProps) => ReactNode;

/** Fetches a picture that will be shown in a moment. */
export type PreparePicture = (uri: string, headers: Readonly<Record<string, string>>) => void;
