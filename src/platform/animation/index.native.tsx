/*
 * Plays an animation through the native Lottie view, starting by itself and running once unless
 * isLooping is set.
 */
import LottieView, { type AnimationObject } from 'lottie-react-native';
import type { AnimationView } from './types';

export const Animation = (({ source, isLooping = false, style, onFailure }) => (
  <LottieView
    source={source as AnimationObject}
    autoPlay
    loop={isLooping}
    style={style}
    onAnimationFailure={onFailure}
  />
)) satisfies AnimationView;
