/*
 * Builds the transcript of a talk in one of its subtitle languages from generated cues, grouped
 * into paragraphs.
 */
import { cues } from '../media/clip';
import type { LiveCatalogue } from '../world/liveCatalogue';
import { languageOf } from './video';

const SENTENCES_IN_PARAGRAPH = 4;

const person = (id: string, full: string) => ({
  id,
  profilePath: `/profiles/${id}`,
  avatar: {
    url: `https://images.vyk.example/speakers/${id}.jpg`,
    generatedUrl: `https://images.vyk.example/speakers/${id}.svg`,
  },
  name: { full },
});

/** What is said in a talk, in paragraphs; absent in a language without subtitles. */
export function transcriptOf(catalogue: LiveCatalogue, talkId: string, code: string) {
  const talk = catalogue.talk(talkId);
  // Codes match in any case, but from here on the catalogue's own spelling is used.
  const language = catalogue.languages(talkId).find((each) => each.code.toLowerCase() === code.toLowerCase());
  if (!talk || !language) return null;
  const spoken = cues(language.code, talk.duration);
  // A transcript in the spoken language was not translated, so it names no translator or reviewer.
  const isTranslated = language.code !== catalogue.facts(talk.id).nativeLanguage;
  // Ten cues give ceil(10 / 4) = 3 paragraphs of 4, 4 and 2; no cues give an empty list.
  return {
    id: `${talk.id}-${language.id}`,
    language: languageOf(language),
    translator: isTranslated ? person('t1', 'Salma Brandt') : null,
    reviewer: isTranslated ? person('t2', 'Oscar Nilsen') : null,
    paragraphs: Array.from({ length: Math.ceil(spoken.length / SENTENCES_IN_PARAGRAPH) }, (_, index) => ({
      cues: spoken
        .slice(index * SENTENCES_IN_PARAGRAPH, (index + 1) * SENTENCES_IN_PARAGRAPH)
        .map(({ text, startMs }) => ({ text, time: startMs })),
    })),
  };
}
