/*
 * Validates the app's exported GraphQL operations against the schema, so that asking for an
 * unknown field or argument fails here.
 */
import type { DocumentNode } from 'graphql';
import { validate } from 'graphql';
import { expect, test } from 'vitest';
import * as operations from '@/data/services/operations';
import { schema } from './schema';

/**
 * Fragments are left out because validation rejects a document whose fragment no operation uses.
 */
const documents = Object.entries(operations).filter(
  ([name]) => /[a-z]Document$/.test(name) && !name.includes('Fragment'),
);

test.each(documents)('the app may ask %s', (_, document) => {
  expect(validate(schema, document as DocumentNode)).toEqual([]);
});
