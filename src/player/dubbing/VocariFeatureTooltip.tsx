import { useEffect } from 'react';
import { PLAYER_MODE } from '../playerMode';
import { useVideoPickerStore } from '../videoPickerStore';
import { useVideoSession } from '../videoPlayerContext';
import { useVocariFeatureTooltip } from './featureTooltip';

interface Props {
  readonly playbackReady: boolean;
  /** Something lies over the place that the tooltip points to. */
  readonly pillCovered?: boolean;
}

/** Decides, for one player, when the tooltip about dubbed audio may stand. Its card is drawn with the page. */
export function VocariFeatureTooltip({ playbackReady, pillCovered = false }: Props) {
  const isPickerOpen = useVideoPickerStore((state) => state.showVocariLanguagePicker);
  const isDubbedInPage = useVideoSession(
    ({ hasDubbedStreams, playerMode }) => hasDubbedStreams && playerMode === PLAYER_MODE.NORMAL,
  );
  const hasLanguages = useVideoSession(({ availableLanguages }) => availableLanguages.length > 0);
  const setIsOpen = useVideoSession((session) => session.setIsVocariFeatureTooltipOpen);
  const hasRoom = isDubbedInPage && playbackReady && !isPickerOpen && !pillCovered;
  const { visible } = useVocariFeatureTooltip({ enabled: hasRoom && hasLanguages });
  const isOpen = visible && hasRoom;
  useEffect(() => {
    setIsOpen(isOpen);
    return () => setIsOpen(false);
  }, [isOpen, setIsOpen]);
  return null;
}
