import { useEffect, useState } from 'react';
import type { ImageSourcePropType } from 'react-native';
import { passwordStrengthValidation } from './credentialChecks';

/** The mark of how hard a password is to guess; none for an empty one, or while the estimator is on its way. */
export function usePasswordStrength(password: string): ImageSourcePropType | undefined {
  const [rated, setRated] = useState<{ readonly password: string; readonly icon: ImageSourcePropType }>();
  useEffect(() => {
    let isStale = false;
    // Also for an empty password: the estimator is there by the time that it is needed.
    passwordStrengthValidation(password).then(
      (icon) => {
        if (!isStale) setRated({ password, icon });
      },
      () => {}, // a missing mark keeps nobody from signing up
    );
    return () => {
      isStale = true;
    };
  }, [password]);
  return password ? rated?.icon : undefined;
}
