import { useEffect, useState } from 'react';
import type { ImageSourcePropType } from 'react-native';
import { passwordStrengthValidation } from './credentialChecks';

/** The estimator takes a good part of a second to get ready, and nothing moves meanwhile: the page comes in first. */
const PAGE_COMES_MS = 600;

/** The mark of how hard a password is to guess; none for an empty one, or while the estimator is on its way. */
export function usePasswordStrength(password: string): ImageSourcePropType | undefined {
  const [rated, setRated] = useState<{ readonly password: string; readonly icon: ImageSourcePropType }>();
  useEffect(() => {
    let isStale = false;
    const rate = () =>
      passwordStrengthValidation(password).then(
        (icon) => {
          if (!isStale) setRated({ password, icon });
        },
        () => {}, // a missing mark keeps nobody from signing up
      );
    // Also for an empty password: the estimator is there by the time that it is needed.
    const timer = setTimeout(rate, password ? 0 : PAGE_COMES_MS);
    return () => {
      isStale = true;
      clearTimeout(timer);
    };
  }, [password]);
  return password ? rated?.icon : undefined;
}
