const { withGradleProperties } = require('expo/config-plugins');

// Without this the phone's key-value store refuses writes beyond 6 MB, and a like or a position would be lost.
const ROOM = { type: 'property', key: 'AsyncStorage_db_size_in_MB', value: '100' };

module.exports = (config) =>
  withGradleProperties(config, (android) => {
    android.modResults = [...android.modResults.filter(({ key }) => key !== ROOM.key), ROOM];
    return android;
  });
