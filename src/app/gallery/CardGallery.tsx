// Talk cards and their lists, with talks and pictures of the catalogue: /app?gallery=cards
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { VideoRecord } from '@/data/queries/videos';
import { overrideOf } from '@/platform/testConsole';
import { useObservable } from '@/platform/useObservable';
import { ContentListThumbItem, type ContentListThumbItemProps } from '@/talks/cards/ContentListThumbItem';
import { FILTERS_ENUM } from '@/talks/cards/filters';
import { VideoList } from '@/talks/cards/VideoList';
import { ScreenTemplate } from '@/ui/ScreenTemplate';
import { Typography } from '@/ui/Typography';
import { GallerySwitches } from './GallerySwitches';
import { galleryTheme } from './galleryTheme';
import { Section, State } from './Section';
import { Talks } from './Talks';

/**
 * Partial, since a state names only what sets it apart; fieldsOf fills in the rest from its talk.
 */
type Fields = Partial<ContentListThumbItemProps>;

/** What can be true of a card, each on a talk that shows it. */
function statesOf(talks: readonly VideoRecord[]): readonly (readonly [name: string, fields: Fields])[] {
  // If no talk fits, the first one stands in, so the state is still drawn but doesn't show its
  // peculiarity.
  const find = (isMeant: (talk: VideoRecord) => boolean) => talks.find(isMeant) ?? talks[0];
  // Overrides the talk's own picture in the state that is to show a failed one.
  const missing = 'https://images.vyk.example/missing.jpg';
  // The fixed places up to talks[9] need a list of at least ten talks; in a shorter one the video
  // is undefined and the card gets neither id nor title. The names serve as React keys, so they
  // must differ.
  return [
    ['plain', { video: talks[3] }],
    ['half watched', { video: talks[4], progress: 0.5 }],
    ['watched', { video: talks[5], progress: 1 }],
    ['downloading', { video: talks[6], downloadProgress: 0.4267, downloadSize: '12.3 MB' }],
    ['downloaded', { video: talks[7], downloadProgress: 1, downloadSize: '12.3 MB', progress: 0.2 }],
    ['dubbed', { video: find((talk) => talk.hasDubbedStreams), showVocariBadge: true }],
    ['without topics', { video: talks[8], topics: [] }],
    ['without a picture', { video: find((talk) => !talk.imageUrl) }],
    ['picture that fails', { video: talks[9], imageUrl: missing }],
    ['without a speaker', { video: find((talk) => !talk.speakerName) }],
    ['long title', { video: find((talk) => talk.title.length > 120) }],
    ['title with an entity', { video: find((talk) => talk.title.includes('&')) }],
  ];
}

/**
 * Made once, so that the cards get the same array at each render.
 */
const TOPICS = [{ name: 'Science' }];

/**
 * Takes the card's fields from the talk and lays the state's own over them, so an own value wins:
 * the state without topics passes an empty list, which replaces TOPICS. Without a talk, the fields
 * read from it are undefined.
 */
const fieldsOf = (video: VideoRecord | null | undefined, { ...own }: Fields): Fields => ({
  contentId: video?.id,
  title: video?.title,
  imageUrl: video?.imageUrl,
  duration: video?.duration,
  topics: TOPICS,
  ...own,
});

export function CardGallery() {
  const theme = useObservable(galleryTheme);
  const [width, setWidth] = useState<number>();
  const [events, setEvents] = useState<readonly string[]>([]);
  // Appends to the previous list, so that events arriving before the next render are all kept, in
  // their order. They are shown as words in one caption, where the outcome of a gesture can be
  // read.
  const note = (event: string) => setEvents((before) => [...before, event]);
  return (
    <ScreenTemplate background testID="Gallery">
      <ScreenTemplate.Scroll forceSafeArea testID="Gallery_Scroll">
        <View style={[styles.column, width !== undefined && { width }]}>
          <GallerySwitches theme={theme} onTheme={galleryTheme.set} width={width} onWidth={setWidth} />
          <Typography type="caption" style={styles.events} testID="Gallery_Events">
            {events.join(' ')}
          </Typography>
          <Talks>{(talks) => <Cards talks={talks} onEvent={note} />}</Talks>
        </View>
      </ScreenTemplate.Scroll>
    </ScreenTemplate>
  );
}

interface CardsProps {
  readonly talks: readonly VideoRecord[];
  readonly onEvent: (event: string) => void;
}

/**
 * Divides the talks by place: 10 to 13 become swipeable rows, the first 25 go to the ribbon as
 * records and the next 25 to the small ribbon as bare ids. The states are drawn twice, as titled
 * rows and then side by side. Swiping a row only notes the event; the talk stays in the data.
 */
function Cards({ talks, onEvent }: CardsProps) {
  // Notes the id and then the place, so pressing talk 17 in the third swipe row gives press:17:2.
  // The ribbon adds its source as one more part.
  const press = (contentId: string, index: number) => onEvent(`press:${contentId}:${index}`);
  const states = statesOf(talks);
  return (
    <>
      <Section title="Swipe to remove" />
      {talks.slice(10, 14).map((talk, index) => (
        <ContentListThumbItem
          key={talk.id}
          {...fieldsOf(talk, { video: talk })}
          swipeable
          listName={index === 1 ? FILTERS_ENUM.KEEP_LISTENING : FILTERS_ENUM.SAVED_LIST}
          onPress={press}
          onSwipeAction={(contentId) => onEvent(`remove:${contentId}`)}
        />
      ))}
      <VideoList
        horizontal
        data={talks.slice(0, 25)}
        listTitle="Ribbon"
        onPress={(talk: VideoRecord, index, source) => onEvent(`press:${talk.id}:${index}:${source}`)}
        testID="Ribbon"
      />
      <VideoList
        horizontal
        data={talks.slice(25, 50).map(({ id }) => id)}
        listTitle="Small ribbon"
        renderingItemProps={SMALL}
        onPress={() => onEvent('small')}
        testID="SmallRibbon"
      />
      {states.map(([name, fields]) => (
        <State key={name} title={name}>
          <ContentListThumbItem {...fieldsOf(fields.video, fields)} onPress={press} />
        </State>
      ))}
      <View style={styles.ribbonCards}>
        {states.map(([name, fields]) => (
          <ContentListThumbItem key={name} {...fieldsOf(fields.video, fields)} sideBySide onPress={press} />
        ))}
      </View>
      <View style={styles.list}>
        <VideoList emptyMessage="Nothing here yet" onPressEmptyButton={() => onEvent('discover')} testID="Empty" />
      </View>
      <View style={styles.list}>
        <VideoList loading testID="Loading" />
      </View>
    </>
  );
}

/**
 * Declared below Cards, which reads it only when drawn, after the module has run. As a constant it
 * stays the same object between renders.
 */
const SMALL = { smallThumb: true };

/** One long list, as long as `talks` in the address says: /app?gallery=talks&talks=2000 */
export function TalkListGallery() {
  // ScreenTemplate.Scroll is left out here, unlike in CardGallery, so that the long list isn't
  // nested in it.
  return (
    <ScreenTemplate background testID="Gallery">
      <Talks>{(talks) => <LongList talks={talks} />}</Talks>
    </ScreenTemplate>
  );
}

/** Copies are numbered by their places. */
const FIRST_COPY = 1_000_000;

function LongList({ talks }: { readonly talks: readonly VideoRecord[] }) {
  // Built once, on the first render, so a list of thousands isn't made again each time; a later
  // change of talks has no effect on it. A missing, zero or non-numeric count falls back to the
  // number of talks.
  const [data] = useState(() =>
    Array.from({ length: Number(overrideOf('talks')) || talks.length }, (_talk, index) => {
      // Starts again from the first talk when the catalogue runs out: with 50 talks, place 120
      // takes talk 20. There must be at least one talk.
      const talk = talks[index % talks.length] as VideoRecord;
      // The first round keeps the talks as they are. Later ones need ids of their own, or the same
      // id would occur twice: place 120 gets the id 1000120 and a title that begins with 120.
      return index < talks.length ? talk : { ...talk, id: String(FIRST_COPY + index), title: `${index} ${talk.title}` };
    }),
  );
  return <VideoList data={data} separators onPress={() => {}} testID="TalkList" />;
}

const styles = StyleSheet.create({
  column: { alignSelf: 'center', width: '100%' },
  events: { paddingHorizontal: 20 },
  ribbonCards: { flexDirection: 'row', flexWrap: 'wrap', gap: 16, padding: 20 },
  list: { height: 200 },
});
