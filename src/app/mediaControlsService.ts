// Does nothing in this app: the controls on the lock screen are the players' own (`platform/mediaSession`, `videoView`).
class MediaControlsService {
  isInitialized = false;

  async initialize(): Promise<void> {
    this.isInitialized = true;
  }
  setNowPlaying(): void {}
  updatePlayback(): void {}
  resetNowPlaying(): void {}
  stopControl(): void {}
  enableControl(): void {}
  on(): void {}
  off(): void {}
}

export const mediaControlsService = new MediaControlsService();
