/*
 * Shows a sheet of dubbed languages over the player and hands the chosen one to the session. The
 * picker store says whether the sheet is open, and the session supplies the languages and takes
 * the result through `commitLanguage`. A press on a row changes local state alone; "Done" commits
 * and closes, while the scrim closes without committing. The sheet is mounted only while open, so
 * a choice that was not committed is forgotten and the slide from below starts anew at each
 * opening.
 */
import { Fragment, type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import Reanimated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { type DubbedLanguageOption, getSortedVocariLanguages } from '@/data/dubbing/languages';
import { useTranslate } from '@/i18n/LocaleProvider';
import { toAppUpperCase } from '@/i18n/upperCase';
import { screen } from '@/platform/screen';
import { useObservable } from '@/platform/useObservable';
import { fillParent } from '@/ui/fillParent';
import { IconCheck } from '@/ui/icons';
import { Touchable } from '@/ui/Touchable';
import { Typography } from '@/ui/Typography';
import { useOffscreenOffset } from '@/ui/useOffscreenOffset';
import { PLAYER_MODE } from '../playerMode';
import { useDarkPageBelow } from '../sheets/useDarkPageBelow';
import { useDismissal } from '../sheets/useDismissal';
import { useVideoPickerStore } from '../videoPickerStore';
import { pick, useVideoSession } from '../videoPlayerContext';
import { vocariTokens } from './tokens';

const { sheet, text } = vocariTokens;

/** The sheet that chooses the language in which talks are heard. Nothing changes before "Done". */
export function VocariLanguagePicker() {
  const isOpen = useVideoPickerStore((state) => state.showVocariLanguagePicker);
  const setOpen = useVideoPickerStore((state) => state.setShowVocariLanguagePicker);
  const close = () => setOpen(false);
  useDarkPageBelow(isOpen);
  useDismissal(isOpen, close);

  const videoId = useVideoSession(({ videoData }) => videoData?.videoId);
  // Starts with the id of the first render, so mounting alone does not close the picker. It is a
  // ref because writing it has to cause no further render.
  const openedFor = useRef(videoId);
  useEffect(() => {
    // The languages were those of the talk before.
    if (openedFor.current !== videoId) setOpen(false);
    // Written on each run, so the next change is compared with the latest talk and not with the
    // first. An id that arrives after undefined counts as a change too and closes the picker.
    openedFor.current = videoId;
  }, [videoId, setOpen]);

  // Unmounting is what resets the sheet: the pressed row and the progress of the slide live in
  // components below this one.
  return isOpen ? <LanguageSheet onClose={close} /> : null;
}

function LanguageSheet({ onClose }: { readonly onClose: () => void }) {
  const t = useTranslate();
  const { commitLanguage, selectedLanguage, availableLanguages, originalLanguage } = useVideoSession(
    pick('commitLanguage', 'selectedLanguage', 'availableLanguages', 'originalLanguage'),
  );
  // Follows the session until somebody presses a row.
  const [pressed, setPressed] = useState<string>();
  // The order of precedence matters. With 'es' selected and 'en' as the original, the check stands
  // at 'es'; a press on 'fr' moves it there, and later changes of the session no longer show. With
  // nothing selected, the original is checked.
  const pending = pressed ?? selectedLanguage ?? originalLanguage;
  // The header's count and the rows come from this one list, so they agree even if its length
  // differs from that of `availableLanguages`.
  const languages = getSortedVocariLanguages(availableLanguages, originalLanguage);
  // Commits the checked language even when no row was pressed, which passes on the selected or
  // original one again.
  const commit = () => {
    commitLanguage(pending);
    onClose();
  };
  return (
    <View
      style={styles.root}
      role="dialog"
      aria-modal
      aria-label={t('vocari.sheet.title')}
      testID="Vocari_LanguagePicker"
    >
      <Touchable
        withoutFeedback
        accessibilityLabel={t('a11y.common.dismiss')}
        onPress={onClose}
        style={styles.scrim}
        testID="Vocari_PickerScrim"
      />
      <RisingSheet>
        <View style={styles.header}>
          <View style={styles.titles}>
            <Typography type="subHeader1" weight="semibold" color={sheet.title} accessibilityRole="header">
              {t('vocari.sheet.title')}
            </Typography>
            <Typography type="caption" color={sheet.subtitle} style={styles.small}>
              {t('vocari.sheet.languagesCount', { count: languages.length })}
            </Typography>
          </View>
          <Touchable onPress={commit} accessibilityLabel={t('common.done')} hitSlop={16} testID="Vocari_PickerDone">
            <Typography type="body2" color={sheet.title}>
              {t('common.done')}
            </Typography>
          </Touchable>
        </View>
        <View style={styles.listBlock}>
          <ScrollView showsVerticalScrollIndicator={false} contentContainerStyle={styles.list}>
            {languages.map((language, index) => (
              <Fragment key={language.code}>
                {index > 0 && <View style={styles.divider} />}
                <LanguageRow language={language} isChosen={language.code === pending} onPress={setPressed} />
              </Fragment>
            ))}
          </ScrollView>
        </View>
      </RisingSheet>
    </View>
  );
}

/** Comes up from the lower edge, as wide as the picture where that fills the screen. */
function RisingSheet({ children }: { readonly children: ReactNode }) {
  const { width, height, insets } = useObservable(screen);
  const isFull = useVideoSession(({ playerMode }) => playerMode === PLAYER_MODE.FULL);
  const distance = useOffscreenOffset();
  // Progress of the slide: 0 is a full `distance` below the resting place, 1 is at rest.
  const slide = useSharedValue(0);
  useLayoutEffect(() => {
    slide.value = withTiming(1, { duration: 200 });
  }, [slide]);
  // With a distance of 400 the sheet is moved down by 400 at 0, by 200 at 0.5 and by nothing at 1.
  // `distance` is a plain value from the render, so it is listed as a dependency to have the style
  // follow when it changes.
  const place = useAnimatedStyle(() => ({ transform: [{ translateY: (1 - slide.value) * distance }] }), [distance]);
  // In full mode the width is capped at that of a 16:9 picture of the screen's height: a screen of
  // 900 by 400 gives about 711, one of 400 by 900 gives 400. In other modes the sheet takes the
  // width between the side insets.
  const span = isFull ? Math.min(width, (height * 16) / 9) : width - insets.left - insets.right;
  // The specific `paddingBottom` wins over the `padding` of the style sheet, so the bottom inset
  // is added to the usual padding.
  return (
    <Reanimated.View style={[styles.sheet, { width: span, paddingBottom: sheet.padding + insets.bottom }, place]}>
      {children}
    </Reanimated.View>
  );
}

interface RowProps {
  readonly language: DubbedLanguageOption;
  readonly isChosen: boolean;
  readonly onPress: (code: string) => void;
}

function LanguageRow({ language: { code, label, endonym, isRtl, isOriginal }, isChosen, onPress }: RowProps) {
  const t = useTranslate();
  const name = t(`vocari.sheet.languageNames.${code}`, {}, label);
  // Empty for a language that isn't the original. `filter(Boolean)` then drops it from the spoken
  // label without leaving a trailing space, and no badge is drawn.
  const badge = isOriginal ? toAppUpperCase(t('vocari.sheet.originalBadge')) : '';
  return (
    <Touchable
      onPress={() => onPress(code)}
      accessibilityLabel={[endonym, name, badge].filter(Boolean).join(' ')}
      accessibilityState={{ selected: isChosen }}
      style={styles.row}
      testID={`vocari-lang-row-${code}`}
    >
      <View style={styles.names}>
        <Typography
          type="caption"
          weight="semibold"
          color={text.white}
          numberOfLines={1}
          style={[styles.small, styles.endonym, { writingDirection: isRtl ? 'rtl' : 'ltr' }]}
        >
          {endonym}
        </Typography>
        <Typography type="caption" color={text.inactive} numberOfLines={1} style={[styles.small, styles.name]}>
          {name}
        </Typography>
        {badge !== '' && (
          <View style={styles.badge}>
            <Typography type="caption" weight="semibold" color={text.white} style={styles.badgeText}>
              {badge}
            </Typography>
          </View>
        )}
      </View>
      {isChosen && <IconCheck size={sheet.checkSize} color={text.white} testID={`vocari-lang-check-${code}`} />}
    </Touchable>
  );
}

/**
 * The sheet may take 85% of the root's height. Beyond that `listBlock` has to give way, which its
 * `flexShrink` allows, so the rows scroll while the header with "Done" stays in place.
 */
const styles = StyleSheet.create({
  root: { ...fillParent, zIndex: 9999, justifyContent: 'flex-end', alignItems: 'center' },
  scrim: { ...fillParent, backgroundColor: sheet.scrim, opacity: sheet.scrimOpacity },
  sheet: {
    maxHeight: '85%',
    gap: sheet.headerGap,
    padding: sheet.padding,
    borderTopLeftRadius: sheet.radius,
    borderTopRightRadius: sheet.radius,
    backgroundColor: sheet.bg,
  },
  header: { flexDirection: 'row', alignItems: 'baseline', justifyContent: 'space-between', gap: 16 },
  titles: { flexShrink: 1, gap: 8 },
  small: { fontSize: text.size, lineHeight: text.lineHeight, letterSpacing: text.letterSpacing },
  listBlock: {
    flexShrink: 1,
    borderRadius: sheet.listRadius,
    paddingHorizontal: sheet.listPaddingH,
    paddingVertical: sheet.listPaddingV,
    backgroundColor: sheet.listBg,
  },
  list: { paddingBottom: 4 },
  divider: { height: 1, backgroundColor: sheet.divider },
  row: { minHeight: sheet.rowHeight, flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  names: { flexDirection: 'row', alignItems: 'center', flexShrink: 1, gap: sheet.rowGap },
  // Where there is little room, the name in the reader's own language gives way.
  endonym: { flexShrink: 0 },
  name: { flexShrink: 1 },
  badge: {
    borderRadius: sheet.badgeRadius,
    paddingHorizontal: 4,
    paddingVertical: 2,
    backgroundColor: sheet.badgeBg,
  },
  badgeText: { fontSize: 10, lineHeight: 12, letterSpacing: 0.4 },
});
