import SDK from 'clevertap-react-native';
import type { CleverTap } from './types';

export const cleverTap = {
  recordEvent: (name, properties) => SDK.recordEvent(name, properties),
} satisfies CleverTap;
