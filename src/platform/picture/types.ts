import type { ReactNode } from 'react';

export interface PictureProps {
  readonly uri?: string;
  readonly headers?: Readonly<Record<string, string>>;
  readonly fit?: 'cover' | 'contain' | 'fill' | 'none' | 'scale-down';
  readonly priority?: 'low' | 'normal' | 'high';
  readonly fadeMs?: number;
  readonly accessibilityLabel?: string;
  readonly onLoad?: (size: { readonly width: number; readonly height: number }) => void;
  /** Always with a text that says what went wrong. */
  readonly onError?: (message: string) => void;
}

/** Fills the view around it. */
export type Picture = (props: PictureProps) => ReactNode;

/** Fetches a picture that will be shown in a moment. */
export type PreparePicture = (uri: string, headers: Readonly<Record<string, string>>) => void;
