import { ApolloClient, ApolloLink, from, HttpLink, InMemoryCache } from '@apollo/client';
import { onError } from '@apollo/client/link/error';
import { appVersionHeaders } from '@/core/version';
import { http } from '@/platform/http';
import { GRAPHQL_API } from './endpoints';
import { getUserCookie } from './userCookie';

export { getUserCookie };

const errorLink = () =>
  onError(({ graphQLErrors, networkError }) => {
    for (const { message, locations, path } of graphQLErrors ?? []) {
      console.error(
        `[GraphQL error]: Message: ${message}, Location: ${JSON.stringify(locations)}, Path: ${JSON.stringify(path)}`,
      );
    }
    if (networkError) console.error(`[Network error]: ${networkError}`);
  });

/** The version wins over a header of the same name that a caller gave. */
const headerLink = () =>
  new ApolloLink((operation, forward) => {
    operation.setContext(({ headers }: { headers?: Record<string, string> }) => ({
      headers: { ...headers, ...appVersionHeaders },
    }));
    return forward(operation);
  });

const TIMEOUT_MS = 30_000; // a dead connection must not keep a transcript waiting for ever

/** Sends through the platform, which alone can send a `Cookie`; the signed-in user's wins over a caller's. */
async function send(url: RequestInfo | URL, { headers, body, signal }: RequestInit = {}): Promise<Response> {
  const cookie = getUserCookie();
  const given = Object.entries((headers ?? {}) as Record<string, string>);
  const answer = await http.request({
    url: String(url),
    method: 'POST',
    headers: cookie
      ? { ...Object.fromEntries(given.filter(([name]) => name.toLowerCase() !== 'cookie')), Cookie: cookie }
      : Object.fromEntries(given),
    body: { text: String(body) },
    timeoutMs: TIMEOUT_MS,
    signal: signal ?? undefined,
  });
  if (!answer.ok) throw new TypeError(answer.message);
  return new Response(answer.text, { status: answer.status, headers: { ...answer.headers } });
}

const links = () => from([errorLink(), headerLink(), new HttpLink({ uri: GRAPHQL_API.endpoint, fetch: send })]);

/** The one client of the maker's GraphQL service. */
export const client = new ApolloClient({
  link: links(),
  cache: new InMemoryCache({
    typePolicies: {
      Query: {
        fields: {
          items: { merge: (cached: readonly unknown[] = [], added: readonly unknown[]) => [...cached, ...added] },
        },
      },
    },
  }),
  defaultOptions: {
    watchQuery: { fetchPolicy: 'cache-and-network', errorPolicy: 'ignore' },
    query: { fetchPolicy: 'network-only', errorPolicy: 'all' },
    mutate: { errorPolicy: 'all' },
  },
});

/** Forgets every result, without asking again for what screens watch. Never fails. */
export async function resetGraphQLClient(): Promise<void> {
  await client.clearStore().catch(() => {});
  client.setLink(links());
}
