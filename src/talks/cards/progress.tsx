import { Component } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n/locale';
import { colors } from '@/ui/colors';
import { fillParent } from '@/ui/fillParent';
import { Typography } from '@/ui/Typography';
import { isDownloading } from './card';

interface ProgressProps {
  /** From 0 to 1. */
  readonly progress?: number;
  readonly testID?: string;
}

/** How much of a talk was watched, along the bottom of its picture. */
export function ContentThumbProgress({ progress = 0, testID = 'ContentThumb_Progress' }: ProgressProps) {
  if (!(progress > 0 && progress <= 1)) return null;
  return (
    <View style={styles.track} testID={testID}>
      <View style={[styles.bar, { width: `${progress * 100}%` }]} />
    </View>
  );
}

/** How much of a talk has arrived on the device, over its picture. */
export class DownloadProgress extends Component<{ readonly progress?: number }> {
  /** The last whole percent: a value that is none leaves it on the screen. */
  progressInt = 0;

  override render() {
    const { progress = 0 } = this.props;
    const percent = Math.trunc(progress * 100);
    if (percent >= 0) this.progressInt = percent;
    if (!isDownloading(progress)) return null;
    return (
      <View style={styles.overlay} testID="DownloadProgress">
        <View style={styles.pill}>
          <Typography type="body4" color={colors.white1} textAlign="center" maxFontSizeMultiplier={1.3}>
            {t('videoList.downloading')}
            <Typography.Bold color={colors.white1}>{`${this.progressInt}%`}</Typography.Bold>
          </Typography>
        </View>
      </View>
    );
  }
}

const HEIGHT = 4;

const styles = StyleSheet.create({
  track: { position: 'absolute', bottom: 0, start: 0, end: 0, height: HEIGHT, backgroundColor: colors.gray2 },
  bar: { height: HEIGHT, backgroundColor: colors.red1 },
  overlay: { ...fillParent, alignItems: 'center', justifyContent: 'center' },
  pill: { backgroundColor: colors.black1_50p, borderRadius: 15, paddingHorizontal: 10 },
});
