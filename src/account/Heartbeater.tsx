import { useEffect } from 'react';
import { startHeartbeat } from './flows/heartbeat';

/** Keeps the upload of the user's activity going for as long as it is mounted. */
export function Heartbeater(): null {
  useEffect(startHeartbeat, []);
  return null;
}
