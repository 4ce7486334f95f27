/*
 * Shows React Native's own alert, which Android then can't dismiss without a button.
 */
import { Alert as Device } from 'react-native';
import type { Alert } from './types';

export const alert: Alert = {
  show: (title, message, buttons) =>
    Device.alert(title, message, buttons ? [...buttons] : undefined, { cancelable: false }),
};
