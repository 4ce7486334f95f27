import { facts as facility } from '@/platform/facts';

/**
 * Facts of the build that code anywhere reads as plain globals. A host may define any of them before; then its value
 * holds. The texts of the version are filled by the version module.
 */
declare global {
  var __STAGING__: boolean;
  var __PROD__: boolean;
  var __E2E__: boolean;
  /** Set only where the code runs under a command line. */
  var __CLI__: boolean | undefined;
  var BUNDLE_ID: string;
  var VERSION: string;
  var VERSION_NAME_FULL: string;
  var APP_VERSION: string;
  var BUILD_VERSION: string;
  var CODE_VERSION: string;
  var ENV_STR: string;
  var VERSION_STR: string;
}

const { facts } = facility;

const values = {
  __STAGING__: facts.isStaging,
  __PROD__: facts.isProduction,
  __E2E__: facts.isEndToEndTest,
  BUNDLE_ID: facts.applicationId,
  VERSION: '',
  VERSION_NAME_FULL: '',
  APP_VERSION: '',
  BUILD_VERSION: '',
  CODE_VERSION: '',
  ENV_STR: '',
  VERSION_STR: '',
};

for (const [name, value] of Object.entries(values)) {
  if (!Object.hasOwn(globalThis, name)) Object.assign(globalThis, { [name]: value });
}
