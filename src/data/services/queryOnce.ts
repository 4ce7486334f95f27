import type { OperationVariables, TypedDocumentNode } from '@apollo/client';
import { InvariantError } from '@apollo/client/utilities/globals';
import { client } from './graphql';

/** Asks the service itself, past the client's cache. Rejects where it has only errors to give. */
export async function queryOnce<Data, Variables extends OperationVariables>(
  query: TypedDocumentNode<Data, Variables>,
  variables: Variables,
): Promise<Data | undefined> {
  return (await queryPartly(query, variables)).data;
}

/** The same, telling whether errors took the place of something in the answer. */
export async function queryPartly<Data, Variables extends OperationVariables>(
  query: TypedDocumentNode<Data, Variables>,
  variables: Variables,
): Promise<{ readonly data: Data | undefined; readonly hasErrors: boolean }> {
  const ask = () => client.query({ query, variables, fetchPolicy: 'no-cache' });
  const { data, errors } = await ask().catch((error) => {
    // A sign-out cancels whatever is on its way. What is asked here is the same for everybody.
    if (error instanceof InvariantError) return ask();
    throw error;
  });
  // A service that failed may still send its fields, each of them null.
  const hasData = Object.values(data ?? {}).some((field) => field !== null && field !== undefined);
  if (!hasData && errors?.length) throw new Error(errors.map(({ message }) => message).join('; '));
  return { data: data ?? undefined, hasErrors: Boolean(errors?.length) };
}
