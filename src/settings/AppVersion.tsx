/*
 * Draws the versions of the app and of its synced data as lines of label and value. VersionLines
 * can be placed anywhere with a look of its own, which it passes on to each Line; AppVersion is
 * the finished block, which gets the sync versions from withDataSyncVersions and its colour from
 * the route's theme. A sync version that isn't above 0 is not printed: the data line then keeps
 * its label with no value, and the translation line is left out.
 */
import { StyleSheet, View } from 'react-native';
import { useTranslate } from '@/i18n/LocaleProvider';
import { colors } from '@/ui/colors';
import type { FontStyleName } from '@/ui/fontStyles';
import { GUTTER_VERTICAL } from '@/ui/metrics';
import { Typography } from '@/ui/Typography';
import { useRouteAppTheme } from '@/ui/theme';
import { type DataSyncVersions, withDataSyncVersions } from './dataSyncVersions';

interface LinesProps extends DataSyncVersions {
  readonly type: FontStyleName;
  readonly color?: string;
  /** Gives the values test identifiers: on one page alone, since pages lie on each other. */
  readonly isNamed?: boolean;
}

/** Which app and which catalogue this is; the values can be copied into a letter to support. */
export function VersionLines({ videoSyncVersion, translationSyncVersion, isNamed, ...look }: LinesProps) {
  const t = useTranslate();
  // Without `isNamed` the identifiers are undefined, as they are in AppVersion, which doesn't pass
  // it.
  const named = (testID: string) => (isNamed ? testID : undefined);
  return (
    <>
      <Line {...look} label={t('settings.version')} value={VERSION_STR} testID={named('Settings_VersionValue')} />
      <Line
        {...look}
        label={t('settings.dataVersion')}
        value={videoSyncVersion > 0 ? String(videoSyncVersion) : ''}
        testID={named('Settings_DataVersionValue')}
      />
      {translationSyncVersion > 0 && (
        <Line
          {...look}
          label={t('settings.translationVersion')}
          value={String(translationSyncVersion)}
          testID={named('Settings_TranslationVersionValue')}
        />
      )}
    </>
  );
}

interface LineProps extends Pick<LinesProps, 'type' | 'color'> {
  readonly label: string;
  readonly value: string;
  /**
   * Not optional, so that each use of Line has to say whether it has an identifier.
   */
  readonly testID: string | undefined;
}

/**
 * Label and value are separate texts because only the value is selectable: what is copied is the
 * number without its label. A value too long for the row wraps below the label.
 */
const Line = ({ label, value, testID, ...look }: LineProps) => (
  <View style={styles.line}>
    <Typography {...look}>{`${label}: `}</Typography>
    <Typography {...look} selectable testID={testID}>
      {value}
    </Typography>
  </View>
);

interface AppVersionProps extends DataSyncVersions {
  readonly showDivider?: boolean;
}

/** The version lines as the end of a page. */
export const AppVersion = withDataSyncVersions(({ showDivider = true, ...versions }: AppVersionProps) => {
  // Undefined leaves the colour to Typography.
  const color = useRouteAppTheme() === 'dark' ? colors.gray[300] : undefined;
  return (
    <View style={styles.block} testID="Settings_AppVersion">
      {showDivider && <View style={styles.divider} />}
      <VersionLines {...versions} type="body2" color={color} />
    </View>
  );
});

/**
 * VersionLines returns a fragment, so its lines are direct children of `block` and the gap of 4
 * falls between them as well as after the divider.
 */
const styles = StyleSheet.create({
  line: { flexDirection: 'row', flexWrap: 'wrap' },
  block: { marginVertical: GUTTER_VERTICAL, gap: 4 },
  divider: { height: 1, backgroundColor: colors.light.tertiary, marginBottom: 4 },
});
