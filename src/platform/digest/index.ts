import { CryptoDigestAlgorithm, digestStringAsync } from 'expo-crypto';

/** A text that tells two texts apart and gives neither away. */
export const digest = (text: string): Promise<string> => digestStringAsync(CryptoDigestAlgorithm.SHA256, text);
