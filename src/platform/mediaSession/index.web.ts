/*
 * Connects the page's player to the browser's media controls. A player calls take with its
 * actions, which handle installs behind the buttons, and gets back show and release, which work
 * while those same actions are the owner. Owner, handlers, position and shown titles are module
 * state, so the last take wins.
 */
import { addSwitch } from '../testConsole';
import type { MediaActions, MediaSessionFacility, PlayingMedia } from './types';

const STEP_SEC = 10;

type Handlers = Partial<Record<MediaSessionAction, (details?: MediaSessionActionDetails) => void>>;

const system = typeof navigator === 'undefined' ? undefined : navigator.mediaSession;
let owner: MediaActions | undefined;
let handlers: Handlers = {};
let position: MediaPositionState | undefined;
/** What the controls show, so that the same picture is not fetched each second. */
let shown = '';

function handle(actions: MediaActions | undefined): void {
  owner = actions;
  // The old and new names are walked together, so that a button without a new handler is set to
  // null. After a release that holds for all four.
  const before = handlers;
  handlers = actions
    ? {
        play: () => actions.play(),
        pause: () => actions.pause(),
        // An offset comes without a sign, so going back negates it: no offset gives -10.
        seekbackward: (details) => actions.seekBy(-(details?.seekOffset ?? STEP_SEC)),
        seekforward: (details) => actions.seekBy(details?.seekOffset ?? STEP_SEC),
      }
    : {};
  for (const action of Object.keys({ ...before, ...handlers }) as MediaSessionAction[]) {
    system?.setActionHandler(action, handlers[action] ?? null);
  }
}

function showTitles({ title = '', artist = '', imageUri }: PlayingMedia): void {
  const text = JSON.stringify([title, artist, imageUri]);
  if (!system || text === shown) return;
  shown = text;
  system.metadata = new MediaMetadata({ title, artist, artwork: imageUri ? [{ src: imageUri }] : [] });
}

function tellPosition(next: MediaPositionState | undefined): void {
  position = next;
  system?.setPositionState?.(next);
}

export const mediaSession: MediaSessionFacility = {
  take(actions) {
    handle(actions);
    return {
      show(media) {
        // A replaced player still holds its controls; comparing the actions by identity keeps it
        // from writing over its successor.
        if (owner !== actions || !system) return;
        showTitles(media);
        system.playbackState = media.isPlaying ? 'playing' : 'paused';
        // A duration of 0 withdraws the position, and 61.2 of 60 seconds is told as 60.
        const { positionSec, durationSec } = media;
        // A position behind the end, as a player tells it now and then, would throw.
        tellPosition(
          durationSec > 0 ? { duration: durationSec, position: Math.min(positionSec, durationSec) } : undefined,
        );
      },
      release() {
        if (owner !== actions) return;
        handle(undefined);
        // Otherwise a next show with the same titles would be skipped, though the metadata is
        // gone.
        shown = '';
        if (!system) return;
        system.metadata = null;
        system.playbackState = 'none';
        tellPosition(undefined);
      },
    };
  },
};

// A page can neither press these buttons nor read the time they show.
addSwitch('pressMediaControl', (action: MediaSessionAction) => handlers[action]?.());
addSwitch('mediaControlsTime', () => position);
