import type { ImageSourcePropType } from 'react-native';
import onboardingPasswordGreen from '@/assets/icons/onboardingPasswordGreen.png';
import onboardingPasswordRed from '@/assets/icons/onboardingPasswordRed.png';
import onboardingPasswordYellow from '@/assets/icons/onboardingPasswordYellow.png';

export const MIN_PASSWORD_LENGTH = 8;

/** Whether the text holds something of an address's form; whether it is one, the service knows. */
export const emailValidation = (text: string | null | undefined): boolean => /\S+@\S+\.\S+/.test(text ?? '');

/** The estimator with its dictionaries is as large as half the app: it comes when a password is about to be chosen. */
async function loadEstimator(): Promise<(password: string) => number> {
  const [{ zxcvbn, zxcvbnOptions }, common, english] = await Promise.all([
    import('@zxcvbn-ts/core'),
    import('@zxcvbn-ts/language-common'),
    import('@zxcvbn-ts/language-en'),
  ]);
  zxcvbnOptions.setOptions({
    translations: english.translations,
    graphs: common.adjacencyGraphs,
    dictionary: { ...common.dictionary, ...english.dictionary },
  });
  return (password) => zxcvbn(password).score;
}

let estimator: Promise<(password: string) => number> | undefined;

/** From 0 for the weakest to 4. */
export async function scorePassword(password: string): Promise<number> {
  estimator ??= loadEstimator();
  return (await estimator)(password);
}

export function passwordStrengthIcon(score: number): ImageSourcePropType {
  const strength = score / 4;
  if (strength > 0.7) return onboardingPasswordGreen;
  return strength > 0.3 ? onboardingPasswordYellow : onboardingPasswordRed;
}

export const passwordStrengthValidation = async (password: string): Promise<ImageSourcePropType> =>
  passwordStrengthIcon(await scorePassword(password));
