import { memo } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { useUserStore } from '@/account/stores/user';
import { ENGAGEMENT_TYPES } from '@/core/enums';
import type { VideoRecord } from '@/data/queries/videos';
import { useTranslate } from '@/i18n/LocaleProvider';
import { colors } from '@/ui/colors';
import { Touchable } from '@/ui/Touchable';
import { Typography } from '@/ui/Typography';
import { useRouteAppTheme } from '@/ui/theme';
import { playOnPress } from '../playTalk';
import { pick, useVideoSession } from '../videoPlayerContext';
import { formatTimecode } from './transcriptCues';
import { isLoaded } from './useTranscriptCurrentTime';

interface IconProps {
  readonly color?: string;
  readonly size?: number;
  readonly isActive?: boolean;
}

export const PlayTranscript = ({ color = colors.brand.primary, size = 20, isActive = false }: IconProps) => (
  <Svg aria-hidden width={size} height={size} viewBox="0 0 20 21" fill={isActive ? color : 'none'}>
    <Path d="M5 3.5L16 10.5L5 17.5Z" stroke={color} strokeWidth={1.5} strokeLinecap="round" strokeLinejoin="round" />
  </Svg>
);

interface Props {
  /** In seconds. */
  readonly time?: number;
  readonly style?: StyleProp<ViewStyle>;
  readonly disabled?: boolean;
  /** What stands at this time is being said. */
  readonly isActive?: boolean;
  readonly video: VideoRecord;
  readonly onJump?: () => void;
  readonly testID?: string;
}

/** Takes the talk to a time, or starts it there. */
export const TimecodeButton = memo(function TimecodeButton({
  time = 0,
  style,
  disabled = false,
  isActive = false,
  video,
  onJump,
  testID = 'Transcript_TimecodeButton',
}: Props) {
  const t = useTranslate();
  const isLight = useRouteAppTheme() === 'light';
  const { seekToSeconds, start } = useVideoSession(pick('seekToSeconds', 'start'));
  const isTalkLoaded = useVideoSession(isLoaded(video.id));
  const jump = () => {
    void useUserStore.getState().handleEngagement(video.id, ENGAGEMENT_TYPES.TALK_TRANSCRIPT_CLICK, {});
    if (isTalkLoaded) seekToSeconds(time);
    else playOnPress(video, video.imageUrl ?? undefined, start, time);
    onJump?.();
  };
  return (
    <Touchable
      enabled={!disabled}
      onPress={jump}
      accessibilityLabel={`${t('a11y.transcript.jumpToTimecode')}, ${formatTimecode(time)}`}
      accessibilityState={{ selected: isActive }}
      style={[styles.pill, isLight ? styles.light : styles.dark, disabled && styles.disabled, style]}
      testID={testID}
    >
      {!disabled && (
        <View style={styles.icon} testID="Transcript_PlayIcon">
          <PlayTranscript size={17} color={isLight ? colors.red1 : colors.gray1} isActive={isActive} />
        </View>
      )}
      <Typography type="body2" weight="bold" style={styles.time} testID="Transcript_TimecodeText">
        {formatTimecode(time)}
      </Typography>
    </Touchable>
  );
});

const styles = StyleSheet.create({
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    alignSelf: 'flex-start',
    gap: 4,
    minWidth: 80,
    borderRadius: 25,
    paddingVertical: 6,
    paddingHorizontal: 8,
  },
  light: { backgroundColor: colors.gray6 },
  dark: { backgroundColor: colors.gray5 },
  disabled: { opacity: 0.5 },
  icon: { width: 16, alignItems: 'center' },
  time: { fontVariant: ['tabular-nums'] },
});
