const { writeFileSync } = require('node:fs');
const path = require('node:path');
const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);

config.resolver.assetExts.push('wasm', 'db');

const resolve = config.resolver.resolveRequest;
config.resolver.resolveRequest = (context, name, platform) => {
  // The SQLite package also ships a promise wrapper for pages that we never load; it would pull in a second copy.
  if (name.endsWith('sqlite3-worker1-promiser.mjs')) return { type: 'empty' };
  if (/@babel\/runtime\/helpers\/.*objectSpread2/.test(name)) {
    return { type: 'sourceFile', filePath: path.join(__dirname, 'src/platform/objectSpread.ts') };
  }
  if (name.endsWith('/modules/useElementLayout')) {
    return { type: 'sourceFile', filePath: path.join(__dirname, 'src/platform/elementLayout.ts') };
  }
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
