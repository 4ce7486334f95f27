import { ImpactFeedbackStyle, impactAsync, selectionAsync } from 'expo-haptics';
import type { Haptics } from './types';

const STYLES = {
  light: ImpactFeedbackStyle.Light,
  medium: ImpactFeedbackStyle.Medium,
  heavy: ImpactFeedbackStyle.Heavy,
};

// A device without a vibrator refuses; a missing pulse is nothing to report.
const ignore = () => {};

export const haptics: Haptics = {
  impact: (strength) => void impactAsync(STYLES[strength]).catch(ignore),
  selection: () => void selectionAsync().catch(ignore),
};
