const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);

config.resolver.assetExts.push('wasm', 'db');

// The SQLite package also ships a promise wrapper for pages that we never load; it would pull in a second copy.
const resolve = config.resolver.resolveRequest;
config.resolver.resolveRequest = (context, name, platform) =>
  name.endsWith('sqlite3-worker1-promiser.mjs')
    ? { type: 'empty' }
    : (resolve ?? context.resolveRequest)(context, name, platform);

// Settings are put into the code when a file is transformed, so each set of them needs transformed files of its own.
const settings = Object.entries(process.env).filter(([name]) => name.startsWith('EXPO_PUBLIC_'));
config.cacheVersion = JSON.stringify(settings.sort());

// A module runs when something of it is first needed, so a start runs only what the first screen is made of.
const { getTransformOptions } = config.transformer;
config.transformer.getTransformOptions = async (...given) => {
  const { transform, ...rest } = (await getTransformOptions?.(...given)) ?? {};
  return { ...rest, transform: { ...transform, inlineRequires: true } };
};

module.exports = config;
