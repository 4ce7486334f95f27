/*
 * Plays one haptic impact of medium strength through the platform's haptics.
 */
import { haptics } from '@/platform/haptics';

export function triggerHaptic(): void {
  haptics.impact('medium');
}
