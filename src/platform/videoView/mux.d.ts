declare module '@mux/mux-data-react-native-video' {
  import type { ComponentType } from 'react';

  /** Reads its options when it mounts, and takes them apart; what changes later goes through `mux` on the ref. */
  export default function muxReactNativeVideo<Props>(
    player: ComponentType<Props>,
  ): ComponentType<Props & { readonly muxOptions: object }>;
}
