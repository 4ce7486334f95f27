/*
 * Draws the saved and the downloaded talks with one shared list, told apart by a settings object.
 * Each exported list takes ids from its store and passes them to TalkList with a remove action and
 * a value that marks the user's own changes. TalkList holds the ids still between such changes,
 * derives topics from them, has the missing records fetched and filters by the chosen topic. The
 * cards are given an id rather than a record, so a talk has its row before its data has come.
 */
import { useCallback, useEffect, useMemo, useReducer, useState } from 'react';
import { View } from 'react-native';
import { useDownloadStore } from '@/account/stores/downloads';
import { useUserStore } from '@/account/stores/user';
import { Analytics } from '@/analytics/Analytics';
import { topicClickEvent } from '@/analytics/eventHelpers';
import { NavigationService } from '@/core/navigation/NavigationService';
import type { VideoRecord } from '@/data/queries/videos';
import { useDownloadActions } from '@/downloads/DownloadProvider';
import { namelessTalk } from '@/downloads/keptTalk';
import { useAppLocale, useTranslate } from '@/i18n/LocaleProvider';
import type { TextKey } from '@/i18n/textKeys';
import { ContentListThumbItemVideo } from '@/talks/cards/ContentListThumbItemVideo';
import { rereadTalks } from '@/talks/rereadTalks';
import { useBackfill } from '@/talks/useBackfill';
import { KeptRoom } from '@/ui/KeptRoom';
import { useHeldRows } from '@/ui/navigation/useHeldInSight';
import { Typography } from '@/ui/Typography';
import { Hr } from './kit/Hr';
import { LIBRARY_TAB_HEADER_TITLE_TYPE, libraryTabHeaderStyles } from './kit/headerStyles';
import { LibraryList } from './kit/LibraryList';
import { ListEmptyComponent } from './kit/ListEmptyComponent';
import { repeatSafeKeyExtractor } from './kit/repeatSafeKeyExtractor';
import { TopicsList } from './kit/TopicsList';
import { useLibraryRefresh } from './kit/useLibraryRefresh';
import { useSourceContext } from './kit/useSourceContext';
import { ALL_TOPICS, type TopicFilterEntry, useTopicsFromVideoIds } from './kit/useTopicsFromVideoIds';

type Ids = readonly (string | number)[];

/** Where the saved talks and the downloaded ones differ. */
interface Settings {
  readonly name: 'saved' | 'downloaded';
  /**
   * With local, a pull also has the talks read again; see onPull.
   */
  readonly mode: 'server' | 'local';
  readonly failureTag: string;
  readonly testID: string;
  readonly pressEvent: 'library_saved_list_selection' | 'library_downloaded_selection';
  readonly headerKey: TextKey;
  readonly emptyTitle: TextKey;
  readonly emptySubTitle: TextKey;
}

const SAVED: Settings = {
  name: 'saved',
  mode: 'server',
  failureTag: 'UserActivityListSaved.backfill',
  testID: 'MyLibrary_SavedList',
  pressEvent: 'library_saved_list_selection',
  headerKey: 'myLibrary.savedList.headerCount',
  emptyTitle: 'myLibrary.savedList.emptyTitle',
  emptySubTitle: 'myLibrary.savedList.emptySubTitle',
};
const DOWNLOADED: Settings = {
  name: 'downloaded',
  mode: 'local',
  failureTag: 'UserActivityListDownloaded.backfill',
  testID: 'MyLibrary_Downloads',
  pressEvent: 'library_downloaded_selection',
  headerKey: 'myLibrary.downloads.headerCount',
  emptyTitle: 'myLibrary.downloads.emptyTitle',
  emptySubTitle: 'myLibrary.downloads.emptySubTitle',
};

/**
 * A constant, so that the ids keep their identity while nobody is signed in.
 */
const NONE: Ids = [];

function unsave(id: string): void {
  // Reads the store at the moment of the tap. The stored ids may be numbers, so they are compared
  // as strings.
  const { savedList, handleEngagement } = useUserStore.getState();
  // "save" is a switch: a talk that was taken back elsewhere meanwhile would be saved again.
  if (savedList.map(String).includes(id)) void handleEngagement(id, 'save');
}

/** The talks that the user has saved. */
export function UserActivityListSaved() {
  const savedList = useUserStore((user) => user.savedList);
  // The number itself means nothing; that it differs from the last one tells TalkList to take up
  // the new list.
  const [ownChanges, countOwnChange] = useReducer((count: number) => count + 1, 0);
  useEffect(
    () =>
      // A save that was made elsewhere comes into the list alone; one made here waits for its upload as well.
      useUserStore.subscribe((user, before) => {
        // One store update that changes both the saved list and the upload queue is taken as a
        // change made here. If the saved list alone changes, the counter stands still and the rows
        // stay held.
        if (user.savedList !== before.savedList && user.activity.queued !== before.activity.queued) countOwnChange();
      }),
    [],
  );
  return <TalkList settings={SAVED} ids={savedList} asked={ownChanges} onRemove={unsave} />;
}

/** The talks that are on the device or on their way to it. */
export function UserActivityListDownloaded() {
  // The downloads store is read whether or not anyone is signed in; signed out, the list is given
  // no ids. The joined ids serve as the marker: going from 7,9 to 7 changes the string, so each
  // download added or removed shows at once.
  const downloadedList = useDownloadStore((downloads) => downloads.downloadedList);
  const isAuthenticated = useUserStore((user) => user.isAuthenticated);
  const { removeDownload } = useDownloadActions();
  const remove = useCallback((id: string) => void removeDownload(id), [removeDownload]);
  return (
    <TalkList
      settings={DOWNLOADED}
      ids={isAuthenticated ? downloadedList : NONE}
      asked={downloadedList.join()}
      onRemove={remove}
    />
  );
}

interface Props {
  readonly settings: Settings;
  readonly ids: Ids;
  /** Changes with what the reader does to the list, which shows at once; the rest waits until they look again. */
  readonly asked: string | number;
  readonly onRemove: (id: string) => void;
}

function TalkList({ settings, ids: given, asked, onRemove }: Props) {
  const t = useTranslate();
  const sourceContext = useSourceContext();
  // Strings from here on, because the topics, the absent ids and the keys are all compared as
  // strings.
  const newest = useMemo(() => given.map(String), [given]);
  const [removals, countRemoval] = useReducer((count: number) => count + 1, 0);
  const [isBusy, setBusy] = useState(false);
  // The pull re-reads the newest ids, not the held ones, since the refresh also lets the newest
  // list in.
  const onPull = useCallback(() => {
    if (settings.mode === 'local') rereadTalks(newest);
  }, [settings, newest]);
  // isBusy is state rather than a direct result because of a circle: the refresh decides which ids
  // are held, the ids feed the backfill, and the backfill reports through setBusy whether it is
  // busy.
  const refresh = useLibraryRefresh({ mode: settings.mode, onRefresh: onPull, isBusy });
  // The last argument is a marker such as 3 0 1 false. Own changes, removals, the refresh count
  // and the running refresh each alter it, and the held rows are then replaced by the newest ones.
  const ids = useHeldRows(newest, String, `${asked} ${removals} ${refresh.refreshNonce} ${refresh.refreshing}`);
  const topics = useTopicsFromVideoIds(ids);
  const { failureTag } = settings;
  const fetchTag = `UserActivityList.${settings.name}`;
  const { absentIds } = useBackfill(ids, { fetchTag, failureTag, refreshNonce: refresh.refreshNonce, setBusy });

  // The filter can be seen in English alone.
  const hasTopicRow = useAppLocale().startsWith('en');
  const [chosen, setChosen] = useState<string>(ALL_TOPICS.id);
  // Outside English a topic chosen earlier is ignored, not forgotten: without the row nobody could
  // undo the filter, and it applies again when the language is English.
  const topic = hasTopicRow ? chosen : ALL_TOPICS.id;
  const shown = useMemo(() => filterByTopic(ids, topics, topic), [ids, topics, topic]);
  // Removing the last talk of a topic would leave an empty page and, as the header goes too, no
  // row to choose from. The filter falls back to all topics; with that chosen the condition is
  // false, so it can't loop.
  useEffect(() => {
    if (shown.length === 0 && topic !== ALL_TOPICS.id) setChosen(ALL_TOPICS.id);
  }, [shown, topic]);

  const selectTopic = ({ id, name }: TopicFilterEntry) => {
    // Tapping the chosen topic again lifts the filter, and lifting it is not logged.
    const next = id === topic ? ALL_TOPICS.id : id;
    setChosen(next);
    if (next !== ALL_TOPICS.id) void topicClickEvent({ topic: name, content_discovery_page_type: sourceContext });
  };

  const open = useCallback(
    ({ id, slug }: VideoRecord) => {
      void Analytics.logEvent(settings.pressEvent, { talk_id: id, slug });
      // Takes the first real topic that holds the talk, whichever one is chosen. The entry for all
      // topics is passed over because it names none; without a match the topic is undefined.
      const entry = topics.find(({ id: entryId, videoIds }) => {
        return entryId !== ALL_TOPICS.id && videoIds.some((video) => video.id === String(id));
      });
      NavigationService.navigateToVideo(id, { sourceContext, startPlaying: true, topic: entry?.name });
    },
    [settings, topics, sourceContext],
  );
  const remove = useCallback(
    (id: string) => {
      onRemove(id);
      // Changes the marker for the held rows even if the store did not change, so the removed row
      // goes at once.
      countRemoval(); // it may have been gone from the store
    },
    [onRemove],
  );
  const removeLabel = t('common.remove');
  // Just an absent talk is given a record, a nameless one made from its id. For the others video
  // stays undefined and the card has the id to go by.
  const renderCard = useCallback(
    (id: string, index: number) => (
      <ContentListThumbItemVideo
        id={id}
        isOnItsWay
        // Withdrawn everywhere: it can still be removed.
        video={absentIds.includes(id) ? namelessTalk({ id }) : undefined}
        index={index}
        onPress={open}
        swipeable={removeLabel !== ''}
        swipeLabel={removeLabel}
        onSwipeAction={remove}
      />
    ),
    [absentIds, open, remove, removeLabel],
  );
  // The key function is built from the rows shown, as the same id may occur twice, and has to be
  // rebuilt whenever they change.
  const keyOf = useMemo(() => {
    const key = repeatSafeKeyExtractor(shown);
    return (id: string, index: number) => `${settings.name}-${key(id, index)}`;
  }, [shown, settings]);

  // The heading counts all ids, not the filtered ones: with 12 saved talks and 3 in the chosen
  // topic it still says 12.
  return (
    <LibraryList
      data={shown}
      keyOf={keyOf}
      renderCard={renderCard}
      refresh={refresh}
      testID={settings.testID}
      header={
        shown.length > 0 ? (
          <View style={libraryTabHeaderStyles.container}>
            <Typography type={LIBRARY_TAB_HEADER_TITLE_TYPE} style={libraryTabHeaderStyles.title}>
              {t(settings.headerKey, { count: ids.length })}
            </Typography>
            {hasTopicRow && (
              <KeptRoom usualHeight={TOPICS_HEIGHT} isKnown={topics.length > 0} testID="LearningHub_TopicsList">
                <TopicsList data={topics} selectedTopicId={topic} onSelectTopic={selectTopic} />
              </KeptRoom>
            )}
            <Hr style={HEADER_LINE} />
          </View>
        ) : null
      }
      empty={
        <ListEmptyComponent
          title={t(settings.emptyTitle)}
          subTitle={t(settings.emptySubTitle)}
          onPressEmptyButton={(context) => NavigationService.navigateToDiscoverAndClear({ sourceContext: context })}
        />
      }
    />
  );
}

/**
 * Keeps the space of the topic row while no topics are known, so the cards don't jump when it
 * appears.
 */
const TOPICS_HEIGHT = 46;
const HEADER_LINE = { marginTop: 16, marginBottom: 18 };

export function filterByTopic(
  ids: readonly string[],
  topics: readonly TopicFilterEntry[],
  topic: string,
): readonly string[] {
  if (topic === ALL_TOPICS.id) return ids;
  // A topic that isn't in the list gives an empty set and so no rows, which makes TalkList fall
  // back to all topics.
  const wanted = new Set(topics.find(({ id }) => id === topic)?.videoIds.map(({ id }) => id));
  // Filtering the ids, not the topic's own videos, keeps the order of the list and any repeated
  // id.
  return ids.filter((id) => wanted.has(id));
}
