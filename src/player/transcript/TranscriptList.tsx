import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import type { VideoRecord } from '@/data/queries/videos';
import { colors } from '@/ui/colors';
import { GUTTER_VERTICAL } from '@/ui/metrics';
import { Typography } from '@/ui/Typography';
import { useRouteAppTheme } from '@/ui/theme';
import type { ParagraphPlaces } from './following';
import { TimecodeButton } from './TimecodeButton';
import { isSaidAt, type TranscriptParagraph } from './transcriptCues';

interface ParagraphProps {
  readonly paragraph: TranscriptParagraph;
  readonly index: number;
  readonly isSelected: boolean;
  /** The positions of the cues that are being said, as one text: so nothing is drawn anew while they stay the same. */
  readonly said: string;
  readonly isRtl: boolean;
  readonly video: VideoRecord;
  readonly paragraphRefs: ParagraphPlaces;
  readonly onJump: (index: number) => void;
}

const Paragraph = memo(function Paragraph(props: ParagraphProps) {
  const { paragraph, index, isSelected, said, isRtl, video, paragraphRefs, onJump } = props;
  const marker = useRouteAppTheme() === 'light' ? MARKERS.light : MARKERS.dark;
  const saidCues = said.split(',');
  return (
    <View
      onLayout={({ nativeEvent }) => paragraphRefs.set(index, nativeEvent.layout)}
      accessibilityState={{ selected: isSelected }}
      style={styles.paragraph}
      testID={`Transcript_Paragraph_${index}`}
    >
      <TimecodeButton
        time={paragraph.startTime}
        disabled={paragraph.startTime === undefined}
        isActive={isSelected}
        video={video}
        onJump={() => onJump(index)}
      />
      <Typography type="body2" style={isRtl ? styles.rtl : styles.ltr} testID="TranscriptList_Paragraph">
        {paragraph.cues.map(({ text }, position) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a paragraph's cues neither move nor change.
          <Typography key={position} style={saidCues.includes(String(position)) && marker}>
            {`${text.replaceAll('\n', ' ')} `}
          </Typography>
        ))}
      </Typography>
    </View>
  );
});

interface Props {
  readonly mergedTranscript: readonly TranscriptParagraph[];
  /** In seconds. */
  readonly currentTime: number;
  /** Learns where each paragraph lies in the list. */
  readonly paragraphRefs: ParagraphPlaces;
  readonly isRtl: boolean;
  readonly video: VideoRecord;
  /** The talk goes to a paragraph. */
  readonly onJump: (index: number) => void;
}

/** A talk's text, with what is being said marked. */
export function TranscriptList({ mergedTranscript, currentTime, paragraphRefs, isRtl, video, onJump }: Props) {
  return mergedTranscript.map((paragraph, index) => {
    const { cues, startTime, endTime } = paragraph;
    if (cues.length === 0) return null;
    const said = cues.flatMap((cue, position) => (isSaidAt(cue, currentTime) ? position : []));
    return (
      <Paragraph
        // biome-ignore lint/suspicious/noArrayIndexKey: the paragraphs of one text neither move nor change.
        key={index}
        paragraph={paragraph}
        index={index}
        isSelected={currentTime > 0 && isSaidAt({ startTime, endTime }, currentTime)}
        said={said.join()}
        isRtl={isRtl}
        video={video}
        paragraphRefs={paragraphRefs}
        onJump={onJump}
      />
    );
  });
}

// Black on both: white could not be read on the grey one.
const MARKERS = {
  light: { backgroundColor: '#ecc94b', color: colors.black1 },
  dark: { backgroundColor: colors.gray1, color: colors.black1 },
};

const styles = StyleSheet.create({
  paragraph: { gap: 12, paddingBottom: GUTTER_VERTICAL },
  ltr: { textAlign: 'left', writingDirection: 'ltr' },
  rtl: { textAlign: 'right', writingDirection: 'rtl' },
});
