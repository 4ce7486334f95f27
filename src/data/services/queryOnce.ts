import type { OperationVariables, TypedDocumentNode } from '@apollo/client';
import { client } from './graphql';

/** Asks the service itself, past the client's cache. Rejects where it has only errors to give. */
export async function queryOnce<Data, Variables extends OperationVariables>(
  query: TypedDocumentNode<Data, Variables>,
  variables: Variables,
): Promise<Data | undefined> {
  const { data, errors } = await client.query({ query, variables, fetchPolicy: 'no-cache' });
  // A service that failed may still send its fields, each of them null.
  const hasData = Object.values(data ?? {}).some((field) => field !== null && field !== undefined);
  if (!hasData && errors?.length) throw new Error(errors.map(({ message }) => message).join('; '));
  return data ?? undefined;
}
