/*
 * Credits the maker of a dubbed voice in a sentence with two links, shown when the given talk is
 * the one in the session and plays in a language other than its original. The translated sentence
 * is cut at its placeholders; links become pressable labels and the text between them is cut
 * further into words. Each piece is an element of its own in a wrapping row, so lines break
 * between words. Screen readers are given each text part as a whole through its first word.
 */
import { StyleSheet, View } from 'react-native';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { useTranslate } from '@/i18n/LocaleProvider';
import { HOSTS } from '@/platform/hosts';
import { links } from '@/platform/links';
import { colors } from '@/ui/colors';
import { Typography } from '@/ui/Typography';
import { useRouteAppTheme } from '@/ui/theme';
import { useVideoSession } from '../videoPlayerContext';
import { splitIntoRuns, splitTemplate } from './splitTemplate';
import { vocariTokens } from './tokens';

const TOKENS = ['partner', 'learnMore'] as const;
const LINKS = {
  partner: { labelKey: 'vocari.partner.partnerLabel', url: 'https://www.marlune.example' },
  learnMore: { labelKey: 'vocari.partner.learnMore', url: `${HOSTS.www}/about/programs/vyk-vocari` },
} as const;

const JOINED_SCRIPT = /[\p{Script=Arabic}\p{Script=Devanagari}]/u;
/**
 * Matches an empty text and one of spaces and punctuation alone: '. ' says nothing, 'With ' does.
 */
const SAYS_NOTHING = /^[\s.,;:!?。、，．！？…]*$/;

/**
 * A rejection is caught and becomes the value of `isOpen`, so a single test for true covers
 * success. An Error is reported as it is; anything else gets a general one.
 */
async function follow(link: (typeof TOKENS)[number]): Promise<void> {
  const { url } = LINKS[link];
  const isOpen = await links.open(url).catch((error: unknown) => error);
  if (isOpen === true) return;
  const error = isOpen instanceof Error ? isOpen : new Error('Nothing opened the link');
  ErrorTracker.logError(error, { error, screen: 'VocariPartnerLine', link, url });
}

/** Who made the voice, while the talk of the page is heard in a dubbed one. */
export function VocariPartnerLine({ videoId }: { readonly videoId: string }) {
  // Both ids are turned into strings, so a numeric 12 in the session matches the '12' of the page.
  const isHeard = useVideoSession(
    ({ videoData, hasDubbedStreams, vocariEnabled, selectedLanguage, originalLanguage }) =>
      String(videoData?.videoId) === String(videoId) &&
      hasDubbedStreams &&
      vocariEnabled &&
      Boolean(selectedLanguage) &&
      selectedLanguage !== originalLanguage,
  );
  return isHeard ? <Credit /> : null;
}

function Credit() {
  const t = useTranslate();
  const isLight = useRouteAppTheme() === 'light';
  const sentence = t('vocari.partner.text');
  // The labels are tested together with the sentence, so that one spacing holds for the whole line
  // even if a single label is in a joined script.
  const labels = TOKENS.map((token) => t(LINKS[token].labelKey));
  const { size, lineHeight, letterSpacing } = vocariTokens.partner;
  const look = {
    fontSize: size,
    lineHeight,
    // Spacing tears joined letters apart.
    letterSpacing: [sentence, ...labels].some((text) => JOINED_SCRIPT.test(text)) ? 0 : letterSpacing,
  };
  const color = isLight ? colors.light.tertiary : colors.dark.tertiary;
  const parts = splitTemplate(sentence, TOKENS);
  // Marks the part whose first word carries the test id of the line; it is -1, and no word carries
  // it, when the text parts are all punctuation.
  const first = parts.findIndex((part) => part.type === 'text' && !SAYS_NOTHING.test(part.value));

  return (
    <View style={styles.line}>
      {parts.map((part, index) => {
        if (part.type === 'token') {
          const label = t(LINKS[part.name].labelKey);
          return (
            <Typography
              key={part.name}
              type="caption"
              color={color}
              accessibilityRole="link"
              accessibilityLabel={label}
              onPress={() => void follow(part.name)}
              style={[look, styles.link]}
              testID={`Vocari_PartnerLink_${part.name}`}
            >
              {label}
            </Typography>
          );
        }
        // A part such as '.' between or after the links is drawn but hidden from screen readers.
        const isRead = !SAYS_NOTHING.test(part.value);
        return splitIntoRuns(part.value).map((run, place) => {
          // The first word speaks for the whole part.
          const speaks = isRead && place === 0;
          return (
            <Typography
              // biome-ignore lint/suspicious/noArrayIndexKey: the words of one sentence neither move nor change.
              key={`${index} ${place}`}
              type="caption"
              color={color}
              accessible={speaks}
              accessibilityLabel={speaks ? part.value.trim() : undefined}
              aria-hidden={!speaks}
              importantForAccessibility={speaks ? 'yes' : 'no-hide-descendants'}
              style={look}
              testID={speaks && index === first ? 'Vocari_PartnerLine' : undefined}
            >
              {run}
            </Typography>
          );
        });
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: 'row', flexWrap: 'wrap', marginTop: 4 },
  link: { textDecorationLine: 'underline' },
});
