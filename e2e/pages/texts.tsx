import { memo } from 'react';
import { AppRegistry, Text } from 'react-native';
import { useUserSettingsStore } from '@/account/stores/settings';
import '@/app/connections';
import { LocaleProvider, useTranslate } from '@/i18n/LocaleProvider';

const counts = [0, 1, 12];

/** A row as lists have them: drawn again only when it asks for that itself. */
const Row = memo(function Row({ count }: { readonly count: number }) {
  const t = useTranslate();
  return <Text>{t('myLibrary.keepWatching.headerCount', { count })}</Text>;
});

AppRegistry.registerComponent('texts', () => () => (
  <LocaleProvider>
    {counts.map((count) => (
      <Row key={count} count={count} />
    ))}
    <Text onPress={() => useUserSettingsStore.getState().appLocaleSet('ar')}>Choose Arabic</Text>
  </LocaleProvider>
));
AppRegistry.runApplication('texts', { rootTag: document.getElementById('root') });
