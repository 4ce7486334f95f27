import type { AccessibilityRole, AccessibilityState } from 'react-native';

/**
 * A control's state as the system's own record and as the attributes that a browser reads. A browser accepts each
 * attribute on some roles only, so "selected" is told in the word that belongs to the role.
 */
export function accessibleState(role: AccessibilityRole | undefined, state: AccessibilityState) {
  const { checked, selected, disabled, expanded, busy } = state;
  const isCheckable = role === 'radio' || role === 'checkbox' || role === 'switch';
  return {
    accessibilityState: state,
    'aria-disabled': disabled,
    'aria-expanded': expanded,
    'aria-busy': busy,
    'aria-checked': isCheckable ? (checked ?? selected ?? false) : undefined,
    'aria-pressed': role === 'button' ? selected : undefined,
    'aria-selected': role === 'tab' ? selected : undefined,
  };
}
