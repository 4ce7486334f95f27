/*
 * Builds the part of the session's ui store that belongs to the pill and its tooltip. The card's
 * flag is derived: each of the two setters joins its new value with the other's stored one, so
 * both must be true.
 */
import { setter, update } from './storeFields';
import type { DubbingPill, VideoSession } from './types';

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
