export type Channel = 'production' | 'staging' | 'test' | 'development';

/** Whom this build is for: a setting of the bundler, put into the code as a constant. */
export const channel = (process.env.EXPO_PUBLIC_CHANNEL ?? 'development') as Channel;
