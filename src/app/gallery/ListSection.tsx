/*
 * Shows the list component in two forms, one with mixed rows and one as a choice among video
 * qualities, followed by single toggles. All state is local: pressing a row writes its id to the
 * line at the top, and choosing a quality feeds the value back into the second list.
 */
import { useState } from 'react';
import { View } from 'react-native';
import check from '@/assets/icons/check.png';
import { useTranslate } from '@/i18n/LocaleProvider';
import { ListInner, type ListItemData, ToggleAnimated } from '@/ui/ListInner/ListInner';
import { Typography } from '@/ui/Typography';
import { useRouteAppTheme } from '@/ui/theme';
import { Section } from './Section';

export function ListSection() {
  const t = useTranslate();
  const appTheme = useRouteAppTheme();
  // Shared by the switch row and the first single toggle, so moving either one moves both.
  const [isOn, setIsOn] = useState(false);
  // Empty until a row is pressed, which the line at the top shows as a dash.
  const [pressed, setPressed] = useState('');
  const [quality, setQuality] = useState('720');
  // Built anew at each render, because the switch row carries the current `isOn` as its value.
  const rows: readonly ListItemData[] = [
    { id: 'plain', label: t('common.new'), showArrow: true, path: 'Somewhere', icon: check },
    { id: 'note', label: t('videoScreen.viewsCountInfo'), note: t('common.ok'), showArrow: true, path: 'Somewhere' },
    { id: 'switch', label: t('a11y.toggle.label'), isToggle: true, value: isOn, testID: 'Row_Switch' },
    { id: 'disabled', label: t('common.cancel'), isEnabled: false },
    { id: 'section', label: t('common.remove'), listItemNewSection: true },
  ];
  // The value '720' gives the label '720p' and the test ID 'Quality_720'. Values stay strings, as
  // `quality` is one too.
  const choices: readonly ListItemData[] = ['480', '720', '1080'].map((value) => ({
    value,
    label: `${value}p`,
    testID: `Quality_${value}`,
  }));
  return (
    <Section title="ListInner">
      <Typography type="body2" testID="Gallery_Pressed">
        {pressed || '–'}
      </Typography>
      <View>
        <ListInner
          data={rows}
          appTheme={appTheme}
          scrollEnabled={false}
          onPress={(item) => setPressed(String(item.id))}
          onValueChange={(_item, value) => setIsOn(value)}
          listFooter={<Typography type="note">listFooter</Typography>}
        />
      </View>
      <View>
        <ListInner
          data={choices}
          isCheck
          scrollEnabled={false}
          value={quality}
          itemProps={{ highlight: '80P' }}
          onPress={(item) => setQuality(String(item.value))}
        />
      </View>
      <ToggleAnimated text="ToggleAnimated " value={isOn} onValueChange={setIsOn} testID="Toggle" />
      <ToggleAnimated text="disabled " value disabled testID="Toggle_disabled" />
      <ToggleAnimated text="kept off by its parent " value={false} testID="Toggle_kept" />
    </Section>
  );
}
