/*
 * Runs a posted GraphQL query against the schema, with the catalogue and, if there is one, the
 * signed-in account behind the root value.
 */
import { graphql as execute } from 'graphql';
import { root, schema } from '../graphql/schema';
import { refuse, route, json as send } from '../http/service';
import { SIGNATURE } from '../world/accounts';

export const graphql = [
  route('POST', '/graphql', async ({ json, cookies }, { catalogue, accounts }) => {
    if (typeof json.query !== 'string') return refuse(400, 'no query');
    // The session cookie counts only beside the signature cookie; without that one the query runs
    // as for a guest.
    const result = await execute({
      schema,
      source: json.query,
      rootValue: root(catalogue, cookies[SIGNATURE] ? accounts.byCookie(cookies._vyk_session) : undefined),
      variableValues: json.variables as Record<string, unknown> | null | undefined,
      operationName: json.operationName as string | null | undefined,
    });
    // Without data the query itself was wrong.
    return send(result, { status: result.data === undefined ? 400 : 200 });
  }),
];
