export { languages } from './index.native';
