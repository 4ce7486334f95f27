import { useEffect, useRef } from 'react';
import type { View } from 'react-native';
import { useUserSettingsStore } from '@/account/stores/settings';
import { Analytics } from '@/analytics/Analytics';
import { useAppLocale, useTranslate } from '@/i18n/LocaleProvider';
import { screen } from '@/platform/screen';
import { useObservable } from '@/platform/useObservable';
import { GUTTER_HORIZONTAL } from '@/ui/metrics';
import { FeatureTooltip } from '../FeatureTooltip';
import { useAnchorMeasure } from '../useAnchorMeasure';
import { LanguageToggleHeader } from './LanguageToggleHeader';

const CONTEXT = 'Homepage translation toggle';

interface Props {
  /** What home's first talk is introduced with. */
  readonly label: string;
  /** There are talks to switch to. */
  readonly isOffered: boolean;
  readonly isTooltipAllowed: boolean;
}

/** The switch between home and the feed of subtitled talks, which is introduced once. */
export function HomeLanguageToggle({ label, isOffered, isTooltipAllowed }: Props) {
  const t = useTranslate();
  const locale = useAppLocale();
  const isOn = useUserSettingsStore((settings) => settings.subtitledTalksOnly);
  const isIntroduced = useUserSettingsStore((settings) => settings.homepageToggleTooltipDismissed);
  const { width, height } = useObservable(screen);

  const toggle = useRef<View>(null);
  const { anchor, remeasure } = useAnchorMeasure(toggle, {
    enabled: isOffered && isTooltipAllowed && !isIntroduced,
    context: CONTEXT,
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: the device has turned, and all of home stands elsewhere.
  useEffect(remeasure, [width, remeasure]);
  // A switch that is scrolled away is introduced another time: nobody could reach the button beside it.
  const isInSight = anchor !== null && anchor.y > 0 && anchor.y < height / 2;

  const change = (value: boolean) => {
    const settings = useUserSettingsStore.getState();
    settings.subtitledTalksOnlySet(value);
    settings.homepageToggleTooltipDismissedSet(true);
    void Analytics.logEvent('homepage_toggle', { toggle_state: value ? 'on' : 'off' });
  };
  const dismiss = () => {
    useUserSettingsStore.getState().homepageToggleTooltipDismissedSet(true);
    void Analytics.logEvent('feature_tooltip_dismissed', { event_interaction_context: CONTEXT });
  };
  return (
    <>
      <LanguageToggleHeader
        title={isOn && isOffered ? t('home.subtitledTalksForYou') : label}
        languageLabel={t('home.languageOnly', { language: t(`appLanguage.${locale}`) })}
        isOffered={isOffered}
        value={isOn}
        onValueChange={change}
        toggleRef={toggle}
        onToggleLayout={remeasure}
      />
      {isInSight && (
        <FeatureTooltip
          visible
          // Where a switch at the end of its row has its middle, counted from where reading begins.
          anchorPosition={{ ...anchor, x: width - GUTTER_HORIZONTAL - anchor.width / 2 }}
          tag={t('home.subtitledTooltipTag')}
          copy={t('home.subtitledTooltip')}
          ctaLabel={t('common.gotIt')}
          onDismiss={dismiss}
        />
      )}
    </>
  );
}
