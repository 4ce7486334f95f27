/*
 * Reads and requests the permission through pagePermission, once passFault has let the call
 * through.
 */
import { passFault } from '../testConsole';
import { pagePermission } from './pagePermission';
import type { NotificationPermission } from './types';

export const notificationPermission: NotificationPermission = {
  async read() {
    await passFault('notificationPermission', 'read');
    return pagePermission.status();
  },
  async request() {
    await passFault('notificationPermission', 'request');
    // With false, a blocked permission opens no settings and stays blocked.
    await pagePermission.ask(false);
    return pagePermission.status();
  },
};
