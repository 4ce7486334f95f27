import { memo, useEffect, useMemo, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { Analytics } from '@/analytics/Analytics';
import type { VideoRecord } from '@/data/queries/videos';
import { plimpFull } from '@/data/services/imagePresets';
import { useVideoTranslation } from '@/data/wiring/videoTranslations';
import { useAppLocale } from '@/i18n/LocaleProvider';
import { VideoWatchedProgress } from '@/player/VideoWatchedProgress';
import { DownloadSize, Duration } from '@/talks/cards/badges';
import { CardText } from '@/talks/cards/CardText';
import { BELOW_PICTURE } from '@/talks/cards/ContentListThumbItemDetails';
import { useUsualTextHeight } from '@/talks/cards/usualTextHeight';
import { ContentDropDown } from '@/talks/engagement/ContentDropDown';
import { useDownloadProgressInformation, useVideoTopics } from '@/talks/queries';
import { CacheableImage } from '@/ui/CacheableImage';
import { colors } from '@/ui/colors';
import { decodeHtmlEntities } from '@/ui/decodeHtmlEntities';
import { KeptRoom } from '@/ui/KeptRoom';
import { GUTTER_HORIZONTAL } from '@/ui/metrics';
import { useScreenDimensions } from '@/ui/navigation/navDimensions';
import { Touchable } from '@/ui/Touchable';
import { Typography } from '@/ui/Typography';
import { VykVocariBadge } from '@/ui/Wordmark';

export interface SpotlightProps {
  /** Without it there is no card. */
  readonly video?: VideoRecord | null;
  /** Above the card. */
  readonly label?: string;
  /** Of a talk that was recommended to this reader. */
  readonly recommendationToken?: string;
  /** The screen is in front: only then has the talk been seen. */
  readonly isFocused?: boolean;
  /** Of home's switch to subtitled talks. */
  readonly toggleState?: 'on' | 'off';
  readonly logSpotlightClick?: boolean;
  readonly onPress?: (video: VideoRecord, index: number, source: string) => void;
}

/** The large card of one talk. */
export const Spotlight = memo(function Spotlight({ video, ...props }: SpotlightProps) {
  return video ? <SpotlightOf {...props} video={video} /> : null;
});

function SpotlightOf({
  video,
  label = '',
  recommendationToken = '',
  isFocused = false,
  toggleState = 'off',
  logSpotlightClick = true,
  onPress,
}: SpotlightProps & { readonly video: VideoRecord }) {
  const { data: topics } = useVideoTopics(video.id);
  const locale = useAppLocale();
  const { data: translation } = useVideoTranslation(video.id, locale);
  const usualTextHeight = useUsualTextHeight('large');
  const download = useDownloadProgressInformation(video.id);
  const { height: windowHeight } = useScreenDimensions();
  useImpression(video, recommendationToken, isFocused);

  const title = translation?.title || video.title;
  const speakerName = translation?.speakerName || video.speakerName;
  const shownVideo = useMemo(() => ({ ...video, speakerName }), [video, speakerName]);
  const posterSize = { width: '100%', aspectRatio: 16 / 9, maxHeight: windowHeight * POSTER_MAX_SHARE } as const;
  const press = () => {
    if (logSpotlightClick) {
      void Analytics.logEvent('discover_spotlight_click', {
        talk_id: video.id,
        slug: video.slug,
        toggle_state: toggleState,
      });
    }
    onPress?.(video, 0, 'spotlight');
  };
  return (
    <View style={styles.card} testID="Spotlight">
      {label !== '' && (
        <Typography
          type="subHeader2"
          weight="bold"
          accessibilityRole="header"
          style={styles.label}
          testID="Spotlight_Label"
        >
          {label}
        </Typography>
      )}
      <View>
        <Touchable
          onPress={press}
          activeOpacity={PRESSED_OPACITY}
          accessibilityLabel={decodeHtmlEntities(title)}
          accessibilityValue={{ text: video.id }}
          testID="Spotlight_Thumb"
        >
          <CacheableImage
            isBackground
            source={{ uri: plimpFull(video.imageUrl) }}
            fadeMs={FADE_MS}
            style={[styles.poster, posterSize]}
            testID="Spotlight_CacheableImage"
          >
            <View style={styles.badges}>
              <DownloadSize size={download?.downloadSize} />
              <Duration duration={video.duration} testID="Spotlight_Duration" />
            </View>
            <VideoWatchedProgress id={video.id} />
            {video.hasDubbedStreams && (
              <View style={styles.vocari}>
                <VykVocariBadge />
              </View>
            )}
          </CacheableImage>
          {/* Another language's title may come late, and take a line more or less. */}
          <KeptRoom
            key={video.id}
            isKnown={locale === 'en' || Boolean(translation)}
            usualHeight={BELOW_PICTURE + usualTextHeight}
          >
            <CardText
              size="large"
              topic={topics?.[0]?.name}
              title={title}
              video={shownVideo}
              style={styles.details}
              testID="Spotlight"
            />
          </KeptRoom>
        </Touchable>
        <View style={styles.aboveCard}>
          <View style={[posterSize, styles.untouched]} />
          <View style={styles.menu}>
            <ContentDropDown video={video} title={title} />
          </View>
        </View>
      </View>
    </View>
  );
}

/** One event for each talk that a card shows, however often the reader comes back to it. */
function useImpression({ id, slug }: VideoRecord, recommendationToken: string, isFocused: boolean): void {
  const seenId = useRef<string>(undefined);
  useEffect(() => {
    if (!isFocused || !id || seenId.current === id) return;
    seenId.current = id;
    void Analytics.logEvent('discover_spotlight_impression', {
      is_recommendation: recommendationToken !== '',
      recommendation_id: recommendationToken || 'not set',
      talk_id: id,
      slug,
    });
  }, [id, slug, recommendationToken, isFocused]);
}

/** A large card answers the finger without vanishing under it. */
const PRESSED_OPACITY = 0.7;
/** Of the window's height: on a device held sideways the poster would leave no room for the talk's title. */
const POSTER_MAX_SHARE = 0.6;
/** The poster arrives softly, as those of the ribbons do. */
const FADE_MS = 120;
/** The badges stand 10 from the poster's edges, 4 of which are their own. */
const BADGE_INSET = 6;

const styles = StyleSheet.create({
  card: { marginBottom: 40 },
  label: { marginHorizontal: GUTTER_HORIZONTAL, marginBottom: 15 },
  poster: { backgroundColor: colors.black3_50p },
  badges: { position: 'absolute', start: BADGE_INSET, end: BADGE_INSET, bottom: BADGE_INSET },
  vocari: { position: 'absolute', top: 8, end: 8, pointerEvents: 'none' },
  details: { marginTop: BELOW_PICTURE, marginHorizontal: GUTTER_HORIZONTAL, gap: 4 },
  // The menu stands where the text's first line ends, below a picture that is as high as the window allows.
  aboveCard: { position: 'absolute', top: 0, start: 0, end: 0, pointerEvents: 'box-none' },
  untouched: { pointerEvents: 'none' },
  menu: { alignSelf: 'flex-end', marginTop: BELOW_PICTURE, marginEnd: GUTTER_HORIZONTAL },
});
