import AsyncStorage from '@react-native-async-storage/async-storage';
import type { KeyValue } from './types';

export const keyValue = {
  get: (key) => AsyncStorage.getItem(key),
  set: (key, value) => AsyncStorage.setItem(key, value),
  setMany: (pairs) => AsyncStorage.multiSet(Object.entries(pairs)),
  remove: (...keys) => AsyncStorage.multiRemove(keys),
  keys: async () => [...(await AsyncStorage.getAllKeys())],
} satisfies KeyValue;
