/*
 * Lays out the form parts in fixed states, to be looked at rather than filled in: the logo header
 * in both variants, a form head, a plain and a failing field, a link, loading indicators and
 * checkboxes. The section holds no state of its own; the link's handler does nothing and the
 * checkboxes keep the value given here.
 */
import { StyleSheet, View } from 'react-native';
import eye from '@/assets/icons/check.png';
import { useTranslate } from '@/i18n/LocaleProvider';
import { Checkbox } from '../form/Checkbox';
import { Link } from '../form/Link';
import { LoadingIndicator } from '../form/LoadingIndicator';
import { OnBoardingField } from '../form/OnBoardingField';
import { OnBoardingHeader } from '../form/OnBoardingHeader';
import { Typography } from '../Typography';
import { VykHeaderLogo } from '../VykHeaderLogo';
import { Section, State } from './Section';

export function FormSection() {
  // The keys are borrowed from other screens, so these texts change along with theirs.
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
 * The box gives the floating indicator a parent with a height of its own.
 */
const styles = StyleSheet.create({ box: { height: 80 }, row: { flexDirection: 'row', gap: 8 } });
