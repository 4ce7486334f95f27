/**
 * Reads the answer of the talk search: a document whose talks refer to records beside them. Whatever is missing in it
 * takes its default, and a talk that cannot be read leaves the others where they are.
 */
import { possibleText } from '../database/possibleText';
import { possibleTime } from '../database/possibleTime';
import type {
  relatedVideosFromCache,
  speakersFromCache,
  videoSpeakersFromCache,
  videosFromCache,
  videoTopicTagsFromCache,
} from '../database/schema';
import { plimp } from '../services/pixmill';

export interface SearchResultRow {
  /** The talk's. */
  readonly id: string;
  /** "speaker: title". */
  readonly label: string;
}

type Times = 'createdAt' | 'updatedAt';
type Dubbed = 'dubbedStreams' | 'hasDubbedStreams' | 'subtitlesMetadataUrl';
type Row<T extends { $inferSelect: object }> = Omit<T['$inferSelect'], Times>;

export type FoundTalk = Omit<Row<typeof videosFromCache>, Dubbed>;

export interface FoundTalks {
  readonly results: SearchResultRow[];
  readonly videos: FoundTalk[];
  readonly relatedVideos: Row<typeof relatedVideosFromCache>[];
  readonly speakers: Row<typeof videoSpeakersFromCache>[];
  readonly topicTags: Row<typeof videoTopicTagsFromCache>[];
}

type Members = Readonly<Record<string, unknown>>;

/** What a talk takes from the media and the picture that it refers to. */
type Include = Partial<
  Pick<FoundTalk, 'duration' | 'startTime' | 'mediaSlug' | 'youtubeIdentifier' | 'url' | 'imageUrl'>
>;
export type IncludesMap = ReadonlyMap<string, Include>;

const membersOf = (value: unknown): Members => (typeof value === 'object' && value !== null ? (value as Members) : {});
const listOf = (value: unknown): readonly Members[] => (Array.isArray(value) ? value.map(membersOf) : []);
const textOf = (value: unknown): string =>
  typeof value === 'string' || typeof value === 'number' ? String(value) : '';
const numberOf = (value: unknown): number => (Number.isFinite(Number(value)) ? Number(value) : 0);
const keyOf = ({ type, id }: Members): string => textOf(type) + textOf(id);

/** What `name` of a record refers to: a list of references, or a single one. */
const relationOf = (record: Members, name: string): unknown => membersOf(membersOf(record.relationships)[name]).data;
const idsOf = (record: Members, name: string): readonly string[] =>
  listOf(relationOf(record, name)).flatMap(({ id }) => textOf(id) || []);

/** The records beside the talks, by type and id; speakers come as rows of their own. */
export function buildIncludesMap(included: unknown): {
  includesMap: IncludesMap;
  speakers: Row<typeof speakersFromCache>[];
} {
  const records = listOf(included);
  const sizes = new Map(records.filter(({ type }) => type === 'image-size').map((size) => [keyOf(size), size]));
  const includesMap = new Map<string, Include>();
  const speakers: Row<typeof speakersFromCache>[] = [];
  for (const record of records) {
    const attributes = membersOf(record.attributes);
    const times = { duration: numberOf(attributes.duration), startTime: numberOf(attributes['start-time']) };
    switch (record.type) {
      case 'media':
        includesMap.set(keyOf(record), {
          ...times,
          mediaSlug: textOf(attributes.identifier),
          url: textOf(membersOf(attributes.hls).url),
        });
        break;
      case 'youtube-media':
        includesMap.set(keyOf(record), {
          ...times,
          youtubeIdentifier: textOf(attributes.identifier),
          url: textOf(attributes.url),
        });
        break;
      case 'image':
        includesMap.set(keyOf(record), { imageUrl: largestOf(listOf(relationOf(record, 'image-sizes')), sizes) });
        break;
      case 'speaker':
        if (!textOf(record.id)) break;
        speakers.push({
          id: textOf(record.id),
          name: possibleText('name', [attributes.firstname, attributes.lastname].map(textOf).filter(Boolean).join(' ')),
          imageUrl: textOf(attributes['photo-url']),
          description: possibleText('description', textOf(attributes.description)),
          bio: possibleText('bio', textOf(attributes['who-they-are'])),
        });
    }
  }
  return { includesMap, speakers };
}

/** The address of the largest picture, of equal ones the first; empty without a usable one. */
function largestOf(references: readonly Members[], sizes: ReadonlyMap<string, Members>): string {
  let largest = { area: 0, url: '' };
  for (const reference of references) {
    const { width, height, url } = membersOf(sizes.get(keyOf(reference))?.attributes);
    const area = numberOf(width) * numberOf(height);
    if (area > largest.area) largest = { area, url: textOf(url) };
  }
  return plimp(largest.url);
}

export function parseVideos(includesMap: IncludesMap, resources: unknown): FoundTalks {
  const found: FoundTalks = { results: [], videos: [], relatedVideos: [], speakers: [], topicTags: [] };
  for (const resource of listOf(resources)) {
    const videoId = textOf(resource.id);
    if (!videoId) continue;
    const link = (id: string, index: number) => ({ id: `${videoId}_${id}`, index, videoId });
    // Also of a talk without a stream: another one may lead to it.
    idsOf(resource, 'related-videos').forEach((relatedVideoId, index) => {
      found.relatedVideos.push({ ...link(relatedVideoId, index), relatedVideoId });
    });
    idsOf(resource, 'topic-tags').forEach((topicTagId, index) => {
      found.topicTags.push({ ...link(topicTagId, index), topicTagId });
    });
    idsOf(resource, 'speakers').forEach((speakerId, index) => {
      found.speakers.push({ ...link(speakerId, index), speakerId });
    });

    const video = toTalk(resource, videoId, includesMap);
    if (!video.url && !video.youtubeIdentifier) continue;
    found.videos.push(video);
    const label = [video.speakerName, video.title].filter(Boolean).join(': ');
    // Nobody could tell what an empty row stands for.
    if (label) found.results.push({ id: videoId, label });
  }
  return found;
}

function toTalk(resource: Members, id: string, includesMap: IncludesMap): FoundTalk {
  const attributes = membersOf(resource.attributes);
  // A talk that has both plays the maker's own stream.
  const media = relationOf(resource, 'media') ?? relationOf(resource, 'youtube-media');
  const [image] = listOf(relationOf(resource, 'images'));
  return {
    id,
    videoId: id,
    context: possibleText('context', textOf(attributes.context)),
    description: possibleText('description', textOf(attributes.description)),
    slug: textOf(attributes.slug),
    speakerName: possibleText('speakerName', textOf(attributes['speaker-name'])),
    title: possibleText('title', textOf(attributes.title)),
    publishedTimestamp: wholeSecondsOf(attributes['published-at']),
    filmedTimestamp: midnightOf(attributes['recorded-on']),
    duration: 0,
    startTime: 0,
    mediaSlug: '',
    mediaType: '',
    youtubeIdentifier: '',
    url: '',
    ...includesMap.get(keyOf(membersOf(media))),
    imageUrl: (image && includesMap.get(keyOf(image))?.imageUrl) ?? '',
  };
}

const wholeSecondsOf = (time: unknown): number => Math.floor(possibleTime(Date.parse(textOf(time))) / 1_000) * 1_000;

/** In UTC, as all days of the calendar are kept. */
const midnightOf = (date: unknown): number => possibleTime(Date.parse(textOf(date).slice(0, 'YYYY-MM-DD'.length)));
