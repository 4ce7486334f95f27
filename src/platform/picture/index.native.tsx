/*
 * Draws and prefetches pictures through expo-image, which is given the headers with the address,
 * so nothing is fetched or kept by hand here. An empty or absent address leaves the image without
 * a source, and an error without text is replaced by a fixed sentence.
 */
import { Image } from 'expo-image';
import { StyleSheet } from 'react-native';
import type { Picture as Contract, PreparePicture } from './types';

export const preparePicture: PreparePicture = (uri, headers) => {
  Image.prefetch(uri, { headers: { ...headers } }).catch(() => {}); // who shows it will be told
};

export const Picture: Contract = (props) => (
  <Image
    source={props.uri ? { uri: props.uri, headers: props.headers && { ...props.headers } } : undefined}
    contentFit={props.fit ?? 'cover'}
    priority={props.priority ?? 'normal'}
    transition={props.fadeMs ?? 0}
    style={StyleSheet.absoluteFill as never}
    accessible={props.accessibilityLabel !== undefined}
    accessibilityLabel={props.accessibilityLabel}
    onLoad={({ source }) => props.onLoad?.({ width: source.width, height: source.height })}
    onError={({ error }) => props.onError?.(error || 'The picture could not be loaded')}
  />
);
