import { createSource } from '@/platform/observable';

/** False while the splash lies over the app. Nothing that lies below the first screens needs to be there before. */
export const splashIsOver = createSource(false);
