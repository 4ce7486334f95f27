import StaticServer, { getActiveServerId, STATES } from '@dr.pogodin/react-native-static-server';
import type { FileServers } from './types';

/** Without a table of ours the server would use its own, which lacks subtitles. */
const TYPES = `mimetype.assign = (
  ".vtt" => "text/vtt",
  ".m3u8" => "application/vnd.apple.mpegurl",
  ".ts" => "video/mp2t",
  ".m4s" => "video/iso.segment",
  ".mp4" => "video/mp4",
  ".aac" => "audio/aac",
  ".jpg" => "image/jpeg"
)`;

const pathOf = (folder: string) => decodeURIComponent(folder.replace(/^file:\/\//, ''));

/** Without a host name the library listens at 127.0.0.1. */
export const fileServers = {
  create(folder) {
    const server = new StaticServer({ fileDir: pathOf(folder), port: 0, extraConfig: TYPES });
    return { start: async () => (await server.start()) || undefined, stop: () => server.stop() };
  },
  findRunning: async () => (await getActiveServerId()) ?? undefined,
  stopRunning: (id, folder) => new StaticServer({ fileDir: pathOf(folder), port: 0, id, state: STATES.ACTIVE }).stop(),
} satisfies FileServers;
