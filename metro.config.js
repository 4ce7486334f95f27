const { writeFileSync } = require('node:fs');
const path = require('node:path');
const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);

config.resolver.assetExts.push('wasm', 'db');

/** Parts that a package brings along and the app never uses; each start would load them. */
const UNUSED = {
  // Ways to ask a service that no component takes.
  '@apollo/client':
    /\/(createQueryPreloader|use(BackgroundQuery|Fragment|LoadableQuery|Mutation|QueryRefHandlers|ReactiveVar|ReadQuery|Subscription|SuspenseFragment))\.js$/,
  // A promise wrapper, with a second copy of the engine.
  '@sqlite.org/sqlite-wasm': /sqlite3-worker1-promiser\.mjs$/,
  // Gestures for browsers of old, and ready-made views.
  'react-native-gesture-handler': /\/web_hammer\/|^\.\/components\/(DrawerLayout|Pressable|Swipeable|touchables)$/,
  // Ready-made ways for views to come and go.
  'react-native-reanimated': /^\.\/default(Animations|Transitions)$|^\.\/animation\/\w+\.web$/,
};
/** Parts of packages that have a lighter one of ours. */
const REPLACED = [
  [/@babel\/runtime\/helpers\/.*objectSpread2/, 'src/platform/objectSpread.ts'],
  [/\/modules\/useElementLayout$/, 'src/platform/elementLayout.ts'],
  [/\/validate-worklets-version$/, 'src/platform/workletsVersion.ts'],
  [/^graphql$/, 'src/platform/graphqlLanguage.ts'],
];

const resolve = config.resolver.resolveRequest;
config.resolver.resolveRequest = (context, name, platform) => {
  const [, from] = /.*\/node_modules\/((?:@[^/]+\/)?[^/]+)/.exec(context.originModulePath) ?? [];
  if (UNUSED[from]?.test(name)) return { type: 'empty' };
  const [, ours] = REPLACED.find(([part]) => part.test(name)) ?? [];
  if (ours) return { type: 'sourceFile', filePath: path.join(__dirname, ours) };
  return (resolve ?? context.resolveRequest)(context, name, platform);
};

// Settings are put into the code when a file is transformed, so each set of them needs transformed files of its own.
const settings = Object.entries(process.env).filter(([name]) => name.startsWith('EXPO_PUBLIC_'));
config.cacheVersion = JSON.stringify(settings.sort());

// A module runs when something of it is first needed, so a start runs only what the first screen is made of.
const { getTransformOptions } = config.transformer;
config.transformer.getTransformOptions = async (...given) => {
  const { transform, ...rest } = (await getTransformOptions?.(...given)) ?? {};
  return { ...rest, transform: { ...transform, inlineRequires: true } };
};

// The finished code knows its modules by number; `npm run bench` names what a start loads.
const { MODULE_NAMES } = process.env;
if (MODULE_NAMES) {
  const names = new Map();
  const { createModuleIdFactory } = config.serializer;
  config.serializer.createModuleIdFactory = () => {
    const idOf = createModuleIdFactory();
    return (file, context) => {
      const id = idOf(file, context);
      names.set(id, path.relative(__dirname, file));
      return id;
    };
  };
  process.once('exit', () => {
    if (names.size > 0) writeFileSync(MODULE_NAMES, JSON.stringify(Object.fromEntries(names)));
  });
}

module.exports = config;
