/** The property "Operating System" of events: the app's own platform, also where it runs in a browser. */
export const OPERATING_SYSTEM = 'Android';
