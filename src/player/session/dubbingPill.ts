import type { Frame } from '../videoPlayerContext';
import { setter, update, type VideoSession } from './VideoSession';

/** Where the pill for dubbed audio stands, and the tooltip that tells of it once. */
export interface DubbingPill {
  readonly vocariPillFrame: Frame | undefined;
  setVocariPillFrame(frame: Frame | undefined): void;
  readonly isVocariPillShown: boolean;
  setIsVocariPillShown(isShown: boolean): void;
  readonly isVocariFeatureTooltipOpen: boolean;
  setIsVocariFeatureTooltipOpen(isOpen: boolean): void;
  /** The tooltip is open and has a pill to point to. */
  readonly isVocariFeatureTooltipCardVisible: boolean;
}

export const createDubbingPill = ({ ui }: VideoSession): DubbingPill => ({
  vocariPillFrame: undefined,
  setVocariPillFrame: setter(ui, 'vocariPillFrame'),
  isVocariPillShown: false,
  setIsVocariPillShown: (isShown) =>
    update(ui, {
      isVocariPillShown: isShown,
      isVocariFeatureTooltipCardVisible: isShown && ui.getState().isVocariFeatureTooltipOpen,
    }),
  isVocariFeatureTooltipOpen: false,
  setIsVocariFeatureTooltipOpen: (isOpen) =>
    update(ui, {
      isVocariFeatureTooltipOpen: isOpen,
      isVocariFeatureTooltipCardVisible: isOpen && ui.getState().isVocariPillShown,
    }),
  isVocariFeatureTooltipCardVisible: false,
});
