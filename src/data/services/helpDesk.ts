import '@/core/version';
import { cookies } from '@/platform/cookies';
import { HOSTS } from '@/platform/hosts';
import { type ApiResponse, createRestClient, httpMonitors } from './http';

const TIMEOUT_MS = 10_000;

/**
 * The help desk's API credential: Base64 text, given to the build. Without one the header is left out, and a relay at
 * the help desk's address can add it: then no phone carries the secret.
 */
const credential = process.env.EXPO_PUBLIC_HELP_DESK_CREDENTIAL;

const client = createRestClient({
  baseUrl: HOSTS.help,
  headers: { 'Cache-Control': 'no-cache', ...(credential && { authorization: `Basic ${credential}` }) },
  timeoutMs: TIMEOUT_MS,
});
httpMonitors(client);

/** The help desk's names for its own ticket fields. */
const FIELDS = { userId: '6584515534103', appVersion: '9070181716631', requestedAt: '9070314408855' };
const TAG = 'from_vyk_app';

interface Ticket {
  readonly tags?: readonly string[];
  readonly [member: string]: unknown;
}

type Answer = Promise<ApiResponse<{ readonly ticket?: { readonly id?: number | string } }>>;

const ticketPost = (ticket: Ticket): Answer =>
  client.request({
    method: 'POST',
    path: '/api/v2/tickets.json',
    body: { json: { ticket: { ...ticket, tags: [...(ticket.tags ?? []), TAG] } } },
  });

const ticketPut = (ticketId: number | string, ticket: Ticket): Answer =>
  client.request({
    method: 'PUT',
    path: `/api/v2/tickets/${encodeURIComponent(ticketId)}`,
    body: { json: { ticket } },
  });

/** Where people of the maker take care of what the app can't do alone. Nothing here throws or reports. */
export const helpDeskClient = {
  ticketPost,
  ticketPut,

  /** Asks for the deletion of a user's account and data. */
  createAccountDeleteTicket(name: string, email: string, userId: string): Answer {
    const environment = __PROD__ ? '' : `[${ENV_STR.toUpperCase()}] `;
    return ticketPost({
      subject: `${environment}VYK data deletion request - from ${name}`,
      comment: { body: `Delete request by ${name} - ${email}` },
      requester: { name, email },
      custom_fields: [
        { id: FIELDS.userId, value: userId },
        { id: FIELDS.appVersion, value: `${APP_VERSION} (${BUILD_VERSION})` },
        { id: FIELDS.requestedAt, value: String(Date.now()) },
      ],
    });
  },

  closeAccountDeleteTicket: (ticketId: number | string): Answer => ticketPut(ticketId, { status: 'closed' }),
} as const;

/** Forgets the cookies that services have set on this device. Never rejects. */
export const clearCookies = (): Promise<void> => cookies.clear();
