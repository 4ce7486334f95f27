/** One medium sounds at a time: whoever begins to play stops the other session. */

type Pause = () => void;

interface Slot {
  register(pause: Pause): () => void;
  pause(): void;
}

function createSlot(): Slot {
  let registered: Pause | undefined;
  return {
    register(pause) {
      registered = pause;
      return () => {
        if (registered === pause) registered = undefined;
      };
    },
    pause() {
      try {
        registered?.();
      } catch {
        // A session that can't be stopped must not keep the other from playing.
      }
    },
  };
}

const audio = createSlot();
const video = createSlot();

/** Returns the way to unregister. */
export const registerAudio = audio.register;
export const registerVideo = video.register;
export const audioWillPlay = video.pause;
export const videoWillPlay = audio.pause;
/** Also when nothing else begins. */
export const closePodcast = audio.pause;
export const closeTalk = video.pause;
