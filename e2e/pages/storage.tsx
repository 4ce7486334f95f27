import { facts } from '@/platform/facts';
import { http } from '@/platform/http';
import { keyValue } from '@/platform/keyValue';
import { secureStore } from '@/platform/secureStore';
import { sqlite } from '@/platform/sqlite';

const storage = { facts, http, keyValue, secureStore, sqlite };
declare global {
  interface Window {
    storage: typeof storage;
  }
}
window.storage = storage;
