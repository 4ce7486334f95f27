import { createElementPlayer, type ElementPlayer, type MediaReports } from './elementPlayer';

/** An element with its player. One after the other takes the stage; who reports to whom changes on the way. */
export interface Seat {
  readonly element: HTMLMediaElement;
  readonly player: ElementPlayer;
  uri?: string;
  listen(reports: () => MediaReports): void;
}

export function createSeat(tag: 'video' | 'audio'): Seat {
  const element = document.createElement(tag);
  element.preload = 'auto';
  element.crossOrigin = 'anonymous'; // else it takes no subtitles that lie beside a kept talk
  element.setAttribute('playsinline', '');
  let listener = (): MediaReports => ({});
  return {
    element,
    player: createElementPlayer(element, () => listener()),
    listen(reports) {
      listener = reports;
    },
  };
}

export function leaveSeat(seat: Seat | undefined): void {
  seat?.player.close();
  seat?.element.remove();
}
