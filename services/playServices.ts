/*
 * Answers one request for a played host, whose name is the first path segment after the tilde. A
 * request is read, noted in the log, matched against a fault, and then answered by the fault or by
 * the first fitting route, before its status is written into the same log entry. Requests marked
 * as coming through the worker get an answer reshaped for a page.
 */
import type { IncomingMessage, ServerResponse } from 'node:http';
import { setTimeout as wait } from 'node:timers/promises';
import { type Control, faultAnswer } from './control';
import { routesOf } from './hosts';
import { readRequest, THROUGH_WORKER } from './http/readRequest';
import { send } from './http/send';
import { type Answer, refuse, type ServiceRequest } from './http/service';
import type { World } from './world/world';

/** Plays the host that a request under `/~<host>/` is meant for. */
export async function playService(
  incoming: IncomingMessage,
  response: ServerResponse,
  url: URL,
  world: World,
  control: Control,
): Promise<void> {
  const [, host = '', path = '/'] = /^\/~([^/]+)(\/.*)?$/.exec(url.pathname) ?? [];
  const request = await readRequest(incoming, host, path, url.searchParams);
  const logged = {
    time: Date.now(),
    host,
    method: request.method,
    path,
    query: Object.fromEntries(request.query),
    headers: request.headers,
    body: bodyOf(request),
    status: undefined as number | undefined,
  };
  control.log(logged);

  const fault = control.faultFor(logged, path + url.search);
  // The delay comes before the drop, so a fault with both waits and then cuts the connection,
  // leaving status undefined.
  if (fault?.delayMs) await wait(fault.delayMs);
  if (fault?.drop) {
    response.destroy();
    return;
  }
  // A fault with an answer of its own keeps the route from running, so no handler touches the
  // world.
  const answer = (fault && faultAnswer(fault)) ?? (await answerOf(request, world));
  // Not awaited yet, because a body may be slow or never come and the status has to be noted
  // before that.
  const sent = send(incoming, response, incoming.headers[THROUGH_WORKER] ? forPage(answer, host) : answer, fault);
  // The head leaves at once, or never.
  if (response.headersSent) logged.status = response.statusCode;
  await sent;
}

async function answerOf(request: ServiceRequest, world: World): Promise<Answer> {
  const routes = routesOf(request.host);
  if (!routes) return refuse(502, `nobody plays ${request.host}`);
  const method = request.method === 'HEAD' ? 'GET' : request.method;
  // The first route to fit decides: if its handler returns nothing the answer is 404, and later
  // routes are not tried.
  for (const route of routes) {
    const match = route.method === method && route.pattern.exec(request.path);
    if (!match) continue;
    const params = Object.entries(match.groups ?? {}).map(([name, value]) => [name, decode(value)]);
    return (await route.handle({ ...request, params: Object.fromEntries(params) }, world)) ?? refuse(404, 'not found');
  }
  return refuse(404, 'not found');
}

function decode(value: string): string {
  try {
    return decodeURIComponent(value);
  } catch {
    // A malformed escape such as %zz is kept as it came.
    return value;
  }
}

function bodyOf({ text, json, form, headers }: ServiceRequest): unknown {
  if (headers['content-type']?.includes('json') && text) return json;
  return form.size > 0 ? Object.fromEntries(form) : text;
}

/**
 * What a page cannot see or follow by itself: the cookies' text travels in a header of its own, the cookies are kept
 * apart for each host, and the worker turns `x-redirect` into a real redirect to the address as the app knows it.
 */
function forPage(answer: Answer, host: string): Answer {
  const { setCookies = [], status = 200, headers = {} } = answer;
  const isRedirect = status >= 300 && status < 400 && headers.location;
  return {
    ...answer,
    status: isRedirect ? 200 : status,
    headers: {
      ...headers,
      ...(isRedirect && { 'x-redirect': new URL(headers.location ?? '', `https://${host}`).href }),
      ...(setCookies.length > 0 && { 'x-set-cookie': setCookies.join(', ') }),
    },
    setCookies: setCookies.map((cookie) => {
      // For example, sid=1; Path=/; HttpOnly; Secure on host a becomes sid=1; HttpOnly; Path=/~a.
      const own = cookie.split(';').filter((part) => !/^\s*(path|domain|secure|samesite)\b/i.test(part));
      return `${own.join(';')}; Path=/~${host}`;
    }),
  };
}
