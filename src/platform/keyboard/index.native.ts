import { Keyboard as Device } from 'react-native';
import { createSource } from '../observable';
import type { Keyboard } from './types';

const height = createSource(0);
Device.addListener('keyboardDidShow', (event) => height.set(event.endCoordinates.height));
Device.addListener('keyboardDidHide', () => height.set(0));

export const keyboard: Keyboard = {
  current: height.current,
  subscribe: height.subscribe,
  dismiss: () => Device.dismiss(),
};
