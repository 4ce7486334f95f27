/*
 * Validates each exported query against the service's schema, so a field, argument or variable
 * type that the schema lacks fails under the query's own name.
 */
import { type DocumentNode, validate } from 'graphql';
import { expect, test } from 'vitest';
import { schema } from '../../../services/graphql/schema';
import * as operations from './operations';

/**
 * Fragments end in `Doc` and are passed over: alone they would count as unused, and the queries
 * that embed them check them anyway.
 */
const documents = Object.entries(operations).filter(([name]) => name.endsWith('Document'));

test.each(documents)('the service understands %s', (_, document) => {
  expect(validate(schema, document as DocumentNode)).toEqual([]);
});
