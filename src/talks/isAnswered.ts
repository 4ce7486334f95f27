import type { ApiResponse } from '@/data/services/http';

/** Whether the service itself spoke, be it to say that there is no such talk: no failure, and no gateway's page. */
export const isAnswered = ({ ok, status, data }: ApiResponse): boolean =>
  (ok || status === 404) && typeof data === 'object' && data !== null;
