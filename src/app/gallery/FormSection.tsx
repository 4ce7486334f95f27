/*
 * Lays out the form parts of the shared kit in fixed states, among them a field with an error and
 * a checkbox both checked and unchecked. No state is kept and the link's handler does nothing, so
 * the section shows looks rather than behaviour.
 */
import { StyleSheet, View } from 'react-native';
import eye from '@/assets/icons/check.png';
import { useTranslate } from '@/i18n/LocaleProvider';
import { Checkbox } from '@/ui/form/Checkbox';
import { Link } from '@/ui/form/Link';
import { LoadingIndicator } from '@/ui/form/LoadingIndicator';
import { OnBoardingField } from '@/ui/form/OnBoardingField';
import { OnBoardingHeader } from '@/ui/form/OnBoardingHeader';
import { Typography } from '@/ui/Typography';
import { VykHeaderLogo } from '@/ui/VykHeaderLogo';
import { Section, State } from './Section';

export function FormSection() {
  // The keys belong to other places, such as signInLink and videoScreen, and serve here as sample
  // text, so changing those translations changes this section too.
  const t = useTranslate();
  return (
    <Section title="Forms">
      <VykHeaderLogo title={t('common.new')} />
      <VykHeaderLogo title={t('common.new')} asText />
      <OnBoardingHeader title={t('signInLink.button')}>
        <Typography type="body1" textAlign="center">
          {t('videoScreen.viewsCountInfo')}
        </Typography>
      </OnBoardingHeader>
      <OnBoardingField label="E-mail" placeholder="name@example.org" testID="Field" />
      <OnBoardingField
        label="Password"
        hasError
        error
        secureTextEntry
        icon={eye}
        defaultValue="secret"
        testID="Wrong"
      />
      <Link onPress={() => {}}>{t('common.cancel')}</Link>
      <State title="LoadingIndicator: in a row, floating without its label">
        <LoadingIndicator />
        <View style={styles.box}>
          <LoadingIndicator floating hideLabel />
        </View>
      </State>
      <View style={styles.row}>
        <Checkbox isChecked />
        <Checkbox isChecked={false} />
      </View>
    </Section>
  );
}

/**
 * The box of fixed height gives the floating indicator an area of its own, apart from the one in
 * the row above.
 */
const styles = StyleSheet.create({ box: { height: 80 }, row: { flexDirection: 'row', gap: 8 } });
