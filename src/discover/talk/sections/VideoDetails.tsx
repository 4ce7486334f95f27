/*
 * Shows a short preview of the description under a header, and swaps it for the full details when
 * either is tapped. Two things move together through one function: isOpen, which picks the content
 * and the chevron at once, and an animated value from 0 to 1, which lets the height follow. Topics
 * and speakers are asked for by the opened part. When the list of talks to watch next turns out
 * empty, the details open without a tap.
 */
import { memo, useCallback, useEffect, useRef, useState } from 'react';
import { Animated, ScrollView, StyleSheet, View } from 'react-native';
import type { VideoRecord, VideoTranslationRecord } from '@/data/queries/videos';
import { isolate } from '@/i18n/bidi';
import { formatCalendarDate } from '@/i18n/format/formatDate';
import { inOwnDirection, styleInOwnDirection } from '@/i18n/inOwnDirection';
import { useTranslate } from '@/i18n/LocaleProvider';
import { useSpeakersFromVideo, useVideoTopics } from '@/talks/queries';
import { decodeHtmlEntities } from '@/ui/decodeHtmlEntities';
import { IconChevronThemed } from '@/ui/icons';
import { GUTTER_HORIZONTAL } from '@/ui/metrics';
import { Touchable } from '@/ui/Touchable';
import { MAX_FONT_SCALE, Typography } from '@/ui/Typography';
import { useFontScale } from '@/ui/useFontScale';
import { PersonInfo } from './PersonInfo';
import { previewOf } from './previewOf';
import { useWatchNext } from './useWatchNext';

interface Props {
  readonly video: VideoRecord;
  readonly translation: VideoTranslationRecord | undefined;
}

const OPEN_MS = 300;
const FADE_MS = 250;
const FADE_DELAY_MS = 10;
/** Least and greatest height below the header, at the text size that most people use. */
const CLOSED_HEIGHT = 60;
const OPEN_HEIGHT = 500;
const PREVIEW_LINES = 3; // as many as the closed height holds

/** The beginning of a talk's description, and on a tap all that is known of the talk. */
export const VideoDetails = memo(function VideoDetails({ video, translation }: Props) {
  const t = useTranslate();
  // The heights grow with the text, up to the same limit as the text. At a scale of 1.2 they are
  // 72 and 600.
  const scale = Math.min(useFontScale(), MAX_FONT_SCALE);
  const [isOpen, setIsOpen] = useState(false);
  // Starts at 0 to agree with isOpen being false. The ref keeps the same animated value across
  // renders.
  const opening = useRef(new Animated.Value(0)).current;
  // Sets state and height together; setting isOpen alone would show the details in the closed
  // height. It keeps its identity, so the effect below does not run again merely because of a
  // render.
  const move = useCallback(
    (open: boolean) => {
      setIsOpen(open);
      // A height limit is layout, which the native driver cannot animate. At scale 1, halfway
      // through, the limit is 60 + 0.5 × 440 = 280; shorter content ends above it, and longer
      // content scrolls.
      Animated.timing(opening, { toValue: open ? 1 : 0, duration: OPEN_MS, useNativeDriver: false }).start();
    },
    [opening],
  );
  const toggle = () => move(!isOpen);

  // With nothing to watch next there is room for it.
  const related = useWatchNext(video.id);
  // Undefined means not yet known and leaves the details closed. The user may close them
  // afterwards, but another empty array would open them again.
  useEffect(() => {
    if (related?.length === 0) move(true);
  }, [related, move]);

  const Chevron = isOpen ? IconChevronThemed.Up : IconChevronThemed.Down;
  // An empty translation falls back to the talk's own description, and that to an empty text.
  // Entities are decoded before the preview is cut, so that the cut cannot fall inside one.
  const description = decodeHtmlEntities(translation?.description || video.description || '');
  return (
    <View style={styles.block}>
      <Touchable
        onPress={toggle}
        accessibilityState={{ expanded: isOpen }}
        style={styles.header}
        testID="VideoDetails_Toggle"
      >
        <Typography type="label1" weight="bold" style={styles.title}>
          {t('videoScreen.tabDetails')}
        </Typography>
        <Chevron size={16} />
      </Touchable>
      <Animated.View
        style={{
          maxHeight: opening.interpolate({
            inputRange: [0, 1],
            outputRange: [CLOSED_HEIGHT * scale, OPEN_HEIGHT * scale],
          }),
        }}
      >
        <ScrollView nestedScrollEnabled showsVerticalScrollIndicator={false} testID="VideoDetails_Scroll">
          {isOpen ? (
            <OpenDetails video={video} description={description} />
          ) : (
            <Touchable onPress={toggle} withoutFeedback testID="VideoDetails_DescriptionPreview">
              <Typography type="body2" numberOfLines={PREVIEW_LINES} style={styleInOwnDirection(description)}>
                {previewOf(description)}
              </Typography>
            </Touchable>
          )}
        </ScrollView>
      </Animated.View>
    </View>
  );
});

/**
 * Mounted only while the details are open, so each opening fades in from 0. The empty defaults let
 * the description appear before topics and speakers have arrived.
 */
function OpenDetails({ video, description }: { readonly video: VideoRecord; readonly description: string }) {
  const opacity = useRef(new Animated.Value(0)).current;
  const { data: topics = [] } = useVideoTopics(video.id);
  const { data: speakers = [] } = useSpeakersFromVideo(video.id);
  useEffect(() => {
    const fade = Animated.timing(opacity, {
      toValue: 1,
      duration: FADE_MS,
      delay: FADE_DELAY_MS,
      useNativeDriver: true,
    });
    fade.start();
    // Stops a fade still under way when the details are closed within its first 260 ms.
    return () => fade.stop();
  }, [opacity]);

  // The comma sits in the outer text, so only the name is underlined. Three topics read "A, B, C",
  // with nothing after the last.
  return (
    <Animated.View style={[styles.details, { opacity }]}>
      <Typography type="body2" testID="VideoDetails_Description">
        {inOwnDirection(description)}
      </Typography>
      {topics.length > 0 && (
        <View style={styles.topics} testID="VideoDetails_Topics">
          {topics.map(({ id, name }, index) => (
            <Typography key={id} type="body2">
              <Typography type="body2" style={styles.topic}>
                {name}
              </Typography>
              {index < topics.length - 1 && ', '}
            </Typography>
          ))}
        </View>
      )}
      {speakers.map(({ id, imageUrl, name, description: role, bio }) => (
        <PersonInfo key={id} imageUrl={imageUrl} name={name} description={role} bio={bio} />
      ))}
      <FilmedAt {...video} />
    </Animated.View>
  );
}

/** The event and the month in which a talk was given, as far as they are known. */
function FilmedAt({ context, filmedTimestamp }: Pick<VideoRecord, 'context' | 'filmedTimestamp'>) {
  // Zero or a negative timestamp counts as unknown and gives an empty text instead of a date
  // around 1970.
  const date = filmedTimestamp > 0 ? formatCalendarDate(filmedTimestamp) : '';
  if (!context && !date) return null;
  // The bar appears only between two known parts. Each part is isolated, so that an event name
  // written from right to left does not reorder the date beside it.
  return (
    <Typography type="body2" testID="VideoDetails_FilmedAt">
      <Typography.Bold>{isolate(decodeHtmlEntities(context))}</Typography.Bold>
      {context && date && ' | '}
      {isolate(date)}
    </Typography>
  );
}

const styles = StyleSheet.create({
  // As much room below as the header, high enough for a finger, leaves above its title.
  block: { paddingHorizontal: GUTTER_HORIZONTAL, paddingBottom: 12 },
  header: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', minHeight: 44, gap: 12 },
  title: { flexShrink: 1 },
  details: { gap: 16 },
  topics: { flexDirection: 'row', flexWrap: 'wrap' },
  topic: { textDecorationLine: 'underline' },
});
