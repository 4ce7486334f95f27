/*
 * Draws a title row above a scrolling area with the language choice, the credits and the text, and
 * lets the text follow the talk. Playback time flows from PlaybackTimeTracker into
 * FollowedTranscript's state, which marks what is being said and tells the shared Following object
 * which paragraph is spoken. Layout events give that object the places, scroll and touch events
 * tell it whether a person has moved the list, and it answers by scrolling the ScrollView. It is
 * made once per panel and emptied whenever FollowedTranscript mounts anew.
 */
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import type { VideoRecord } from '@/data/queries/videos';
import { useTranslate } from '@/i18n/LocaleProvider';
import { formatNumber } from '@/i18n/locale';
import { colors } from '@/ui/colors';
import { LoadingIndicator } from '@/ui/form/LoadingIndicator';
import { IconClose } from '@/ui/icons';
import { GUTTER_HORIZONTAL } from '@/ui/metrics';
import { Touchable } from '@/ui/Touchable';
import { Typography } from '@/ui/Typography';
import { createFollowing, type Following } from './following';
import { LanguageSelector } from './LanguageSelector';
import { TranscriptList } from './TranscriptList';
import { findSpokenParagraph, type TranscriptParagraph } from './transcriptCues';
import { useTranscript } from './useTranscript';
import { useTranscriptCurrentTime } from './useTranscriptCurrentTime';

interface TrackerProps {
  readonly talkId: string;
  readonly onTime: (timeSec: number) => void;
}

/** Apart from what it reports to, which is so drawn only while the transcript is open. */
export function PlaybackTimeTracker({ talkId, onTime }: TrackerProps) {
  const time = useTranscriptCurrentTime(talkId);
  // The effect hands back what onTime returns, so that must be nothing: React would take a
  // function for the cleanup. A setter from useState also keeps its identity, so only a new time
  // reports again.
  useEffect(() => onTime(time), [time, onTime]);
  return null;
}

interface Props {
  readonly video: VideoRecord;
  readonly isOpen: boolean;
  readonly onPressClose: () => void;
}

/** What the transcript's sheet holds. */
export function TranscriptPanel({ video, isOpen, onPressClose }: Props) {
  const t = useTranslate();
  const { language, setLanguage, languages, translation, transcript, isLoading } = useTranscript(video.id);
  // Read from the transcript, not from the selection: as the key below, it mounts the text anew,
  // with time 0 and no places, when the text's own language changes.
  const shownLanguage = transcript.language?.internalLanguageCode;
  const area = useRef<ScrollView>(null);
  // The ScrollView isn't mounted yet when this is made, so area.current is read at each scroll.
  const [following] = useState(() => createFollowing((y) => area.current?.scrollTo({ y, animated: true })));
  // A browser tells of wheel and keys, a phone of the finger that drags.
  const [hands] = useState(() => {
    // takeHand uses no this, so it may be passed bare. It ends the time in which scrolls count as
    // the list's own; the next scroll event then decides whether following goes on.
    const { takeHand } = following;
    return { onScrollBeginDrag: takeHand, onPointerDown: takeHand, onWheel: takeHand, onKeyDown: takeHand };
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: another language begins at its first line.
  useEffect(() => area.current?.scrollTo({ y: 0, animated: false }), [language]);

  const count = `(${formatNumber(languages.length)} ${t(languages.length > 1 ? 'transcript.languages' : 'transcript.language')})`;
  return (
    <View style={styles.content} testID="Transcript_Content">
      <View style={styles.titleRow}>
        <Typography type="h3" accessibilityRole="header" testID="Transcript_Title">
          {t('transcript.title')}
        </Typography>
        {languages.length > 0 && (
          <Typography type="body1" style={styles.count} testID="Transcript_LanguageCount">
            {count}
          </Typography>
        )}
      </View>
      <Touchable
        onPress={onPressClose}
        accessibilityLabel={t('a11y.transcript.close')}
        hitSlop={12}
        style={styles.close}
        testID="Transcript_CloseButton"
      >
        <IconClose color={colors.gray1} />
      </Touchable>
      <ScrollView
        ref={area}
        {...hands}
        onScroll={({ nativeEvent }) => following.takeScroll(nativeEvent)}
        scrollEventThrottle={16}
        style={styles.area}
        contentContainerStyle={styles.scrolled}
        nestedScrollEnabled
      >
        <LanguageSelector
          selectedLanguage={language}
          onSelectLanguage={setLanguage}
          languagesOptions={languages}
          video={video}
        />
        <Credits
          people={[
            [t('transcript.translator'), translation?.translator?.name?.full],
            [t('transcript.reviewer'), translation?.reviewer?.name?.full],
          ]}
        />
        {isLoading && transcript.paragraphs.length === 0 ? (
          <LoadingIndicator />
        ) : (
          <FollowedTranscript
            key={shownLanguage}
            paragraphs={transcript.paragraphs}
            isRtl={transcript.language?.rtl === true}
            isOpen={isOpen}
            video={video}
            following={following}
          />
        )}
      </ScrollView>
    </View>
  );
}

function Credits({
  people,
}: {
  readonly people: readonly (readonly [role: string, name: string | null | undefined])[];
}) {
  // Drops null, undefined and empty names; when none is left, returning null keeps an empty row
  // and its gap out of the scrolled column.
  const named = people.filter(([, name]) => name);
  if (named.length === 0) return null;
  return (
    <View style={styles.credits}>
      {named.map(([role, name]) => (
        <View key={role} style={styles.credit}>
          <Typography type="caption">{role}</Typography>
          <Typography type="caption" weight="bold">
            {name}
          </Typography>
        </View>
      ))}
    </View>
  );
}

interface FollowedProps extends Pick<Props, 'video' | 'isOpen'> {
  readonly paragraphs: readonly TranscriptParagraph[];
  readonly isRtl: boolean;
  readonly following: Following;
}

/** Alone hears of the time. Each new paragraph comes to the top of the sheet as it begins. */
function FollowedTranscript({ paragraphs, isRtl, isOpen, video, following }: FollowedProps) {
  // Kept here so that a new time redraws the list but not the language selector or the credits. It
  // holds its last value while the sheet is closed.
  const [currentTime, setCurrentTime] = useState(0);
  // A layout effect, so the old text's places and spoken index are gone before the effects below
  // run. Clearing later could lose places the new text has reported, and a paragraph without a
  // place can't be scrolled to.
  useLayoutEffect(() => following.forget(), [following]);
  useEffect(() => {
    // On reopening, this returns to the spoken paragraph even if a person had scrolled away;
    // before the first one (-1) nothing moves.
    if (isOpen) following.follow();
  }, [isOpen, following]);
  useEffect(() => {
    // Before the talk has begun, the languages stay in view.
    if (currentTime > 0) following.takeSpoken(findSpokenParagraph(paragraphs, currentTime));
  }, [currentTime, paragraphs, following]);

  // Paragraphs report their places within this View, and takeList supplies its own: with the View
  // at 60, a paragraph at 100 is scrolled to at 160.
  return (
    <View onLayout={({ nativeEvent }) => following.takeList(nativeEvent.layout)}>
      {isOpen && <PlaybackTimeTracker talkId={video.id} onTime={setCurrentTime} />}
      <TranscriptList
        mergedTranscript={paragraphs}
        currentTime={currentTime}
        paragraphRefs={following.paragraphRefs}
        isRtl={isRtl}
        video={video}
        onJump={following.follow}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  content: { flex: 1, paddingHorizontal: GUTTER_HORIZONTAL },
  titleRow: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'baseline',
    gap: 8,
    paddingEnd: 32,
    paddingBottom: 12,
  },
  count: { flexShrink: 1 },
  close: { position: 'absolute', top: 8, end: GUTTER_HORIZONTAL },
  area: { flex: 1 },
  scrolled: { gap: 16, flexGrow: 1 },
  credits: { flexDirection: 'row', gap: 16 },
  credit: { flex: 1, gap: 2 },
});
