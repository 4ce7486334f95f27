const LENGTH_SEC = 300;

/**
 * The player behind a video view, as its sources and our patch for them have it behave. It is told of properties when they
 * are mounted, and of calls at any time.
 */
function createPlayer(emit, network) {
  let told = {};
  const player = { uri: undefined, isPaused: false, isMuted: false, timeSec: 0, hasFailed: false, hasEnded: false };

  const isPlaying = () => !player.isPaused && !player.hasFailed && !player.hasEnded && player.uri !== undefined;
  const tellState = () => emit('topVideoPlaybackStateChanged', { isPlaying: isPlaying(), isSeeking: false });

  function fail() {
    player.hasFailed = true;
    emit('topVideoError', { error: { errorString: 'ExoPlaybackException: ERROR_CODE_IO_NETWORK_CONNECTION_FAILED' } });
    tellState();
  }
  function load(timeSec) {
    Object.assign(player, { timeSec, hasFailed: false, hasEnded: false });
    emit('topVideoLoadStart', {});
    emit('topVideoBuffer', { isBuffering: true });
    if (!network.isConnected) {
      fail();
      return;
    }
    emit('topVideoLoad', { duration: LENGTH_SEC, currentTime: timeSec, naturalSize: {}, textTracks: [] });
    emit('topReadyForDisplay', {});
    emit('topVideoBuffer', { isBuffering: false });
    tellState();
  }
  function setPaused(isPaused) {
    if (player.isPaused === isPaused) return;
    player.isPaused = isPaused;
    tellState();
  }

  return Object.assign(player, {
    isPlaying,
    fail,
    setSource({ uri }) {
      // It leaves alone what it has, unless that has failed.
      if (uri === player.uri && !player.hasFailed) return;
      player.uri = uri;
      load(0);
    },
    setPaused,
    setVolume(volume) {
      player.isMuted = volume === 0;
    },
    seek(timeSec) {
      Object.assign(player, { timeSec, hasEnded: false });
      emit('topVideoSeek', { currentTime: timeSec, seekTime: timeSec });
    },
    /** Only what differs from the last time reaches it. */
    mount(props) {
      const before = told;
      told = props;
      if (props.muted !== before.muted) player.isMuted = props.muted;
      if (props.paused !== before.paused) setPaused(props.paused);
      if (props.src !== before.src) player.setSource(props.src);
    },
    /** Lets it play, or tries to. */
    playTo(timeSec) {
      if (!isPlaying()) throw new Error(`it does not play: ${JSON.stringify(player)}`);
      for (; player.timeSec < timeSec; player.timeSec += 0.25) {
        emit('topVideoProgress', { currentTime: player.timeSec, playableDuration: 0, seekableDuration: LENGTH_SEC });
      }
    },
    end() {
      player.playTo(LENGTH_SEC);
      player.hasEnded = true;
      emit('topVideoEnd', {});
      tellState();
    },

    /** What happens to a phone. */
    pullHeadphones() {
      emit('topVideoAudioBecomingNoisy', {});
      setPaused(true);
    },
    closeSmallWindow: () => setPaused(true),
    /** Held, and not paused: the player tells no difference. */
    takeCall: () => tellState(),
    endCall: () => tellState(),
    loseFocus: () => setPaused(true),
    pressPlayOnLockScreen() {
      if (player.hasFailed) load(player.timeSec);
      setPaused(false);
    },
  });
}

/** The players of all video views. */
export function createPlayers({ emitTo, network }) {
  const players = new Map();
  const playerOf = (tag) => players.get(tag);
  return {
    mount(views) {
      const seen = new Set();
      for (const view of views) {
        if (view.name !== 'RCTVideo') continue;
        seen.add(view.tag);
        // Events reach the app after the change that led to them.
        const emit = (event, value) => setTimeout(() => emitTo(view, event, value), 0);
        if (!players.has(view.tag)) players.set(view.tag, createPlayer(emit, network));
        playerOf(view.tag).mount(view.props);
      }
      for (const tag of players.keys()) if (!seen.has(tag)) players.delete(tag);
    },
    /** The native module for calls. */
    commands: {
      setSourceCmd: async (tag, source) => playerOf(tag)?.setSource(source),
      setPlayerPauseStateCmd: async (tag, isPaused) => playerOf(tag)?.setPaused(isPaused),
      setVolumeCmd: async (tag, volume) => playerOf(tag)?.setVolume(volume),
      seekCmd: async (tag, timeSec) => playerOf(tag)?.seek(timeSec),
    },
    /** The one that was mounted last. */
    current: () => [...players.values()].at(-1),
  };
}
