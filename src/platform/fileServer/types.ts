/** Serves one folder over HTTP, to this device alone. Subtitles come as `text/vtt`. */
export interface FileServer {
  /** Its address without a "/" at the end, usually another one than the last server's; undefined when it has none. */
  start(): Promise<string | undefined>;
  /** May never end. */
  stop(): Promise<void>;
}

export interface FileServers {
  create(folder: string): FileServer;
  /** A server that the app's logic has left running when it was started anew in the same process. */
  findRunning(): Promise<number | undefined>;
  stopRunning(id: number, folder: string): Promise<void>;
}
