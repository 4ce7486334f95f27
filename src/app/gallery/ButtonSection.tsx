/*
 * Draws three sections of the gallery: buttons with touchables, icons, and pills with radio
 * buttons. Each section keeps its own state, and the outcome of a press can be read on the page:
 * as a counter, as a changed label or as a changed selection. The handlers touch nothing outside
 * their section.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTranslate } from '@/i18n/LocaleProvider';
import { Button, type ButtonProps } from '@/ui/Button';
import { colors } from '@/ui/colors';
import { IconCheck, IconChevronThemed, IconClose, IconLoadingThemed, IconThemed } from '@/ui/icons';
import { Pill } from '@/ui/Pill';
import { RadioButton } from '@/ui/RadioButton';
import { Touchable } from '@/ui/Touchable';
import { Typography } from '@/ui/Typography';
import { useRouteAppTheme } from '@/ui/theme';
import { Section, State } from './Section';

/**
 * The property names of an entry, joined by spaces, become its title, its React key and part of
 * its test id, so no two entries may have the same names. For example, { block: true, white: true
 * } gives "block white" and the test id "Button block white".
 */
const LOOKS: readonly Partial<ButtonProps>[] = [
  {},
  { block: true },
  { block: true, white: true },
  { blue: true },
  { blue: true, block: true },
  { ghost: true },
  { ghostOnly: true },
  { ghostWhite: true },
  { link: true },
];

export function ButtonSection() {
  const t = useTranslate();
  const [presses, setPresses] = useState(0);
  // Given to the disabled buttons too, so a press that got through would show in the counter.
  // Counting from the previous value keeps each of several presses that come before the next
  // render.
  const press = () => setPresses((count) => count + 1);
  return (
    <Section title="Button">
      <Typography type="body2" testID="Gallery_Presses">
        {String(presses)}
      </Typography>
      {LOOKS.map((look) => {
        // The first look has no properties, so its joined name is empty and "plain" takes its
        // place.
        const name = Object.keys(look).join(' ') || 'plain';
        return (
          <State key={name} title={name}>
            <Button {...look} text={t('signInLink.button')} onPress={press} testID={`Button ${name}`} />
            <Button {...look} text={t('common.cancel')} onPress={press} enabled={false} />
          </State>
        );
      })}
      <State title="loading, with a badge">
        <Button block isLoading text={t('signInLink.button')} onPress={press} testID="Button loading" />
        <Button block blue hasNewFeatureBadge text={t('videoScreen.viewsCountInfo')} onPress={press} />
      </State>
      <State title="Touchable: highlight, no feedback, announced as disabled, without a handler">
        <Touchable onPress={press} underlayColor={colors.gray2}>
          <Typography type="body1">underlayColor</Typography>
        </Touchable>
        <Touchable onPress={press} withoutFeedback>
          <Typography type="body1">withoutFeedback</Typography>
        </Touchable>
        <Touchable onPress={press} announceDisabled testID="Touchable announceDisabled">
          <Typography type="body1">announceDisabled</Typography>
        </Touchable>
        <Touchable testID="Touchable inert">
          <Typography type="body1">inert</Typography>
        </Touchable>
      </State>
    </Section>
  );
}

/**
 * Repeats the same row of icons at 16, 24 and 48, so that their proportions can be compared
 * between sizes.
 */
export function IconSection() {
  const { Up, Left, Down, Right } = IconChevronThemed;
  return (
    <Section title="Icons">
      <View style={styles.row}>
        {[16, 24, 48].map((size) => (
          <View key={size} style={styles.row}>
            <IconThemed Icon={IconClose} size={size} />
            <IconThemed Icon={IconCheck} size={size} />
            <Up size={size} />
            <Left size={size} />
            <Down size={size} />
            <Right size={size} />
            <IconLoadingThemed size={size} />
          </View>
        ))}
      </View>
    </Section>
  );
}

/**
 * Pills and radio buttons work on one list of topics. A pill adds or removes its own topic, while
 * a radio button replaces the whole list and so clears the other pills too. The radio buttons show
 * the topic chosen last; if that is business, neither of them is selected, since it isn't offered
 * there.
 */
export function ChoiceSection() {
  const t = useTranslate();
  const appTheme = useRouteAppTheme();
  const [selected, setSelected] = useState<readonly string[]>(['design']);
  // The removable pill stays where it is when pressed; the number in its label is what shows that
  // the press arrived.
  const [removed, setRemoved] = useState(0);
  // The order of choosing is kept, because the radio buttons read the last entry. From ['design'],
  // pressing science gives ['design', 'science'], and pressing design then leaves ['science'].
  const toggle = (topic: string) =>
    setSelected((before) => (before.includes(topic) ? before.filter((one) => one !== topic) : [...before, topic]));
  return (
    <Section title="Pill and RadioButton">
      <View style={styles.row}>
        {['design', 'science', 'business'].map((topic) => (
          <Pill key={topic} value={topic} selected={selected.includes(topic)} onPress={toggle} appTheme={appTheme}>
            {topic}
          </Pill>
        ))}
      </View>
      <View style={styles.row}>
        <Pill value="filter" removable appTheme={appTheme} onPress={() => setRemoved((count) => count + 1)}>
          {`${t('common.remove')} ${removed}`}
        </Pill>
        <Pill value="chosen" removable selected appTheme={appTheme} onPress={() => {}}>
          {t('common.new')}
        </Pill>
      </View>
      {['design', 'science'].map((topic) => (
        <RadioButton
          key={topic}
          label={topic}
          isSelected={selected.at(-1) === topic}
          onChange={() => setSelected([topic])}
          testID={`Radio ${topic}`}
        />
      ))}
      <RadioButton label="customColor" isSelected customColor={colors.blue1} onChange={() => {}} />
    </Section>
  );
}

const styles = StyleSheet.create({ row: { flexDirection: 'row', flexWrap: 'wrap', gap: 8, alignItems: 'center' } });
