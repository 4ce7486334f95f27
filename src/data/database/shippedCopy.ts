/** The catalogue that ships with the app, as the bundler numbers its assets. */
export const shippedCopy = (): number => require('../../../assets/db/vyk_livestore.db');
