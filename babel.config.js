module.exports = (api) => {
  const isWeb = api.caller((caller) => caller?.platform === 'web');
  return {
    presets: [['babel-preset-expo', { unstable_transformImportMeta: true, worklets: !isWeb }]],
    // A browser has one thread, so it needs no second copy of each animation as a text.
    plugins: isWeb ? [['react-native-worklets/plugin', { omitNativeOnlyData: true }]] : [],
  };
};
