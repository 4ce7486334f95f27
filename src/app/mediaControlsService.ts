/** Lock-screen controls are the players' own on this platform; this service only answers those who ask for it. */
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
