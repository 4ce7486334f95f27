/*
 * Draws a sample line in each text style, then one with a bold run and a formatted number.
 */
import { useTranslate } from '@/i18n/LocaleProvider';
import { formatNumber } from '@/i18n/locale';
import { type FontStyleName, fontStyles } from '@/ui/fontStyles';
import { Typography } from '@/ui/Typography';
import { Section } from './Section';

/**
 * Leaves out, in any letter case, names that end in 'light' or start with 'weight', and 'noteBase'
 * itself.
 */
const TYPES = (Object.keys(fontStyles.styles) as FontStyleName[]).filter(
  (name) => !/light$|^weight|^noteBase$/i.test(name),
);

export function TextSection() {
  const t = useTranslate();
  return (
    <Section title="Typography">
      {TYPES.map((type) => (
        <Typography key={type} type={type}>
          {type} · {t('videoScreen.viewsCountInfo').slice(0, 40)}
        </Typography>
      ))}
      <Typography type="body1">
        Question &amp;amp; answer, <Typography.Bold>a bold run</Typography.Bold>, {formatNumber(1234567)}
      </Typography>
    </Section>
  );
}
