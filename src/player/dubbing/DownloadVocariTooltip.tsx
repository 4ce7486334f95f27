import type { Frame } from '@/player/videoPlayerContext';

interface DownloadVocariTooltipState {
  readonly visible: boolean;
  readonly anchor: Frame | null;
  show(anchor: Frame): void;
  dismiss(): void;
}

const CLOSED: DownloadVocariTooltipState = { visible: false, anchor: null, show: () => {}, dismiss: () => {} };

// not built yet: says, below the button that was pressed, that dubbed talks cannot be downloaded so far.
export const useDownloadVocariTooltip = (): DownloadVocariTooltipState => CLOSED;

interface Props extends Pick<DownloadVocariTooltipState, 'visible' | 'anchor'> {
  readonly onDismiss: () => void;
}

// not built yet: nothing is shown.
export const DownloadVocariTooltip = (_props: Props): null => null;
