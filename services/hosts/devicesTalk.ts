import type { TalkRow } from '../catalogue/types';
import type { LiveCatalogue } from '../world/liveCatalogue';

/** One talk as the devices API gives it: flat, with its speakers, related talks and renditions to download. */
export function talkAnswer(talk: TalkRow, catalogue: LiveCatalogue) {
  return {
    id: Number(talk.id),
    context: talk.context,
    description: talk.description,
    duration: talk.duration,
    filmedTimestamp: talk.filmed_timestamp,
    imageUrl: talk.image_url,
    mediaSlug: talk.media_slug,
    mediaType: talk.media_type,
    publishedTimestamp: talk.published_timestamp,
    slug: talk.slug,
    speakerName: talk.speaker_name,
    title: talk.title,
    url: talk.url,
    youtubeIdentifier: talk.youtube_identifier,
    speakerList: catalogue.speakers(talk.id).map((speaker) => ({
      id: speaker.id,
      name: speaker.name,
      bio: speaker.bio,
      description: speaker.description,
      imageUrl: speaker.image_url,
    })),
    relatedVideos: catalogue.related(talk.id).map(Number),
    downloads: {
      audio: [],
      // Nothing of a YouTube talk may be kept.
      video: talk.url
        ? ['1200k', '180k'].map((name) => ({ name, uri: `https://download.vyk.example/talks/${talk.id}/${name}.mp4` }))
        : [],
    },
  };
}
