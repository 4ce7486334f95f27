/**
 * Gives the light player build the types of lottie-web's main entry.
 */
declare module 'lottie-web/build/player/lottie_light.min' {
  export { default } from 'lottie-web';
}
