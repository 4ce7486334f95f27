import { json, route } from '../http/service';

// What the phone's closed SDKs (marketing, observability, push, video statistics) do with their own servers.
// Every call arrives as `POST /<name>` with its arguments and stays readable in the control's log.

export const sdk = [
  route('GET', '/marketing/variables', ({ query }, { marketing }) =>
    json(marketing.get(query.get('email') ?? '') ?? {}),
  ),
  // The body takes the place of everything that was kept for this address.
  route('POST', '/marketing/variables', ({ query, json: variables }, { marketing }) => {
    const email = query.get('email');
    if (email) marketing.set(email, variables);
    return json({ ok: true });
  }),
  route('POST', '/*', () => json({ ok: true })),
];
