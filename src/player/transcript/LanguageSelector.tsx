import { useState } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { useUserStore } from '@/account/stores/user';
import { ENGAGEMENT_TYPES } from '@/core/enums';
import type { VideoRecord } from '@/data/queries/videos';
import { useTranslate } from '@/i18n/LocaleProvider';
import { colors } from '@/ui/colors';
import { fillParent } from '@/ui/fillParent';
import { IconChevronThemed } from '@/ui/icons';
import { ModalLayer } from '@/ui/ModalLayer';
import { Touchable } from '@/ui/Touchable';
import { Typography } from '@/ui/Typography';
import { useIsTablet } from '@/ui/tablet';
import { useRouteAppTheme } from '@/ui/theme';
import { DEFAULT_TRANSCRIPT_LANGUAGE, type TranscriptLanguageOption } from './transcriptCues';

interface Props {
  readonly selectedLanguage: string;
  readonly onSelectLanguage: (code: string) => void;
  /** Sorted by name. */
  readonly languagesOptions: readonly TranscriptLanguageOption[];
  readonly video: Pick<VideoRecord, 'id'>;
}

const isDefault = ({ languageCode }: TranscriptLanguageOption) => languageCode === DEFAULT_TRANSCRIPT_LANGUAGE;

/** Shows the transcript's language and opens the list of the others. */
export function LanguageSelector({ selectedLanguage, onSelectLanguage, languagesOptions, video }: Props) {
  const t = useTranslate();
  const isTablet = useIsTablet();
  const theme = useRouteAppTheme();
  const look = LOOKS[theme];
  const [isOpen, setOpen] = useState(false);
  const close = () => setOpen(false);
  const options = [...languagesOptions.filter(isDefault), ...languagesOptions.filter((option) => !isDefault(option))];
  const selected = options.find(({ languageCode }) => languageCode === selectedLanguage);

  const select = (code: string) => {
    const { handleEngagement } = useUserStore.getState();
    void handleEngagement(video.id, ENGAGEMENT_TYPES.TALK_SET_TRANSCRIPT_LANGUAGE, { transcript_language: code });
    onSelectLanguage(code);
    close();
  };

  return (
    <>
      <Touchable
        onPress={() => setOpen(true)}
        accessibilityLabel={t('a11y.transcript.selectLanguage')}
        style={[styles.trigger, isTablet && styles.narrow, { borderColor: look.border }]}
        testID="TranscriptLanguage_Trigger"
      >
        <Typography type="body2" testID="TranscriptLanguage_Selected">
          {selected?.languageName}
        </Typography>
        <IconChevronThemed.Down size={12} color={look.chevron} />
      </Touchable>
      <ModalLayer visible={isOpen} animationType="fade" label={t('a11y.transcript.selectLanguage')} onBack={close}>
        <View style={styles.layer} onAccessibilityEscape={close}>
          <Touchable
            withoutFeedback
            accessibilityLabel={t('a11y.transcript.closeLanguageMenu')}
            onPress={close}
            style={styles.backdrop}
            testID="TranscriptLanguage_Overlay"
          />
          <FlatList
            data={options}
            keyExtractor={({ languageCode }) => languageCode}
            initialNumToRender={20}
            style={[styles.panel, { backgroundColor: look.panel }]}
            renderItem={({ item: { languageCode, endonym } }) => (
              <Touchable
                onPress={() => select(languageCode)}
                accessibilityState={{ selected: languageCode === selectedLanguage }}
                style={[
                  styles.option,
                  { borderColor: look.separator },
                  languageCode === selectedLanguage && { backgroundColor: look.selected },
                ]}
                testID={`TranscriptLanguage_Item_${languageCode}`}
              >
                <Typography type="body2" appTheme={theme}>
                  {endonym}
                </Typography>
              </Touchable>
            )}
          />
        </View>
      </ModalLayer>
    </>
  );
}

const LOOKS = {
  light: {
    border: colors.gray[300],
    chevron: colors.gray3,
    panel: colors.white1,
    separator: colors.gray[200],
    selected: colors.gray6,
  },
  dark: {
    border: colors.gray2b,
    chevron: colors.white1,
    panel: colors.black1,
    separator: colors.gray5,
    selected: colors.gray5,
  },
} as const;

const styles = StyleSheet.create({
  trigger: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    borderWidth: 1,
    borderRadius: 8,
    paddingHorizontal: 12,
    paddingVertical: 10,
  },
  narrow: { width: 300 },
  layer: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  backdrop: { ...fillParent, backgroundColor: 'rgba(0, 0, 0, 0.5)' },
  panel: { width: '90%', maxHeight: '70%', flexGrow: 0, borderRadius: 12 },
  option: { paddingHorizontal: 16, paddingVertical: 14, borderBottomWidth: StyleSheet.hairlineWidth },
});
