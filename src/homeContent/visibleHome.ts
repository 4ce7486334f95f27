/** How home data becomes a page. The page draws by these rules, and newer content is offered only where they show it. */
import type { RibbonRecord } from '@/data/queries/ribbons';
import type { VideoRecord } from '@/data/queries/videos';
import type { HomeData } from './snapshot';

/** Of a ribbon; what lies beyond is neither read nor compared. */
export const MAX_CARDS = 20;
/** Talks adapted by a partner: part of the catalogue, never of this page. */
const HIDDEN_RIBBON_ID = '303';

/** What cards show in place of a talk's own title and picture, by talk id. */
export interface HomeOverlays {
  readonly translatedTitles: Readonly<Record<string, string>>;
  readonly downloadedImages: Readonly<Record<string, string>>;
}

export interface HomeArrangement {
  readonly spotlight: VideoRecord | undefined;
  readonly isSpotlightRecommended: boolean;
  readonly newestRibbon: RibbonRecord | undefined;
  /** 1 where the spotlight already shows the newest talk. */
  readonly newestRibbonSkip: 0 | 1;
  readonly otherRibbons: readonly RibbonRecord[];
}

/** Who stands where. */
export function arrangeHome({ ribbons, videosFromNewest, userRecommendedVideos }: HomeData): HomeArrangement {
  const [newestRibbon, ...otherRibbons] = ribbons;
  const spotlight = userRecommendedVideos[0] ?? videosFromNewest[0];
  return {
    spotlight,
    isSpotlightRecommended: userRecommendedVideos.length > 0,
    newestRibbon,
    newestRibbonSkip: spotlight?.id === videosFromNewest[0]?.id ? 1 : 0,
    otherRibbons,
  };
}

export const isRibbonShown = (ribbon: Pick<RibbonRecord, 'id'> | null | undefined): boolean =>
  Boolean(ribbon) && ribbon?.id !== HIDDEN_RIBBON_ID;

/** The list without its first `n` items. */
export const applyRibbonSkip = <Item>(list: readonly Item[], n = 0): readonly Item[] => (n > 0 ? list.slice(n) : list);

interface Card {
  readonly id: string;
  readonly title: string;
  readonly image: string;
  readonly duration: number;
}

export interface VisibleHome {
  readonly spotlight: (Card & { readonly label: string }) | null;
  readonly sections: readonly {
    readonly kind: 'recommendations' | 'newest' | 'ribbon';
    readonly title?: string;
    readonly cards: readonly Card[];
  }[];
}

/** What a reader can see of the data: nothing else is worth an offer. */
export function projectVisibleHome(data: HomeData, overlays: HomeOverlays): VisibleHome {
  const { spotlight, isSpotlightRecommended, newestRibbon, newestRibbonSkip, otherRibbons } = arrangeHome(data);
  const toCard = ({ id, title, imageUrl, duration }: VideoRecord): Card => ({
    id,
    title: overlays.translatedTitles[id] || title,
    image: overlays.downloadedImages[id] || imageUrl,
    duration,
  });
  const newest = newestRibbon ? data.videosFromNewest.slice(0, MAX_CARDS) : [];
  const sections: VisibleHome['sections'] = [
    { kind: 'recommendations', cards: applyRibbonSkip(data.userRecommendedVideos, 1).map(toCard) },
    { kind: 'newest', cards: applyRibbonSkip(newest, newestRibbonSkip).map(toCard) },
    ...otherRibbons.filter(isRibbonShown).map(({ id, title }) => ({
      kind: 'ribbon' as const,
      title,
      cards: (data.ribbonContents[id] ?? []).slice(0, MAX_CARDS).map(toCard),
    })),
  ];
  return {
    spotlight: spotlight
      ? {
          // The large card shows the talk as it is, untranslated.
          id: spotlight.id,
          title: spotlight.title,
          image: spotlight.imageUrl,
          duration: spotlight.duration,
          label: isSpotlightRecommended ? 'home.yourlatestRecommendation' : 'home.newOnVYK',
        }
      : null,
    sections: sections.filter(({ cards }) => cards.length > 0),
  };
}

export function isVisibleHomeChange(before: HomeData, after: HomeData, overlays: HomeOverlays): boolean {
  const [a, b] = [before, after].map((data) => JSON.stringify(projectVisibleHome(data, overlays)));
  return a !== b;
}
