import { json, route } from '../http/service';

// Change sets of the catalogue, and one family of files for each translation language.

const fresh = { headers: { 'cache-control': 'no-cache' } };

export const cdn = [
  route('GET', '/data/v2/current_watermelon_sync_v1.json', (_, { catalogue }) => json(catalogue.changes(), fresh)),
  route('GET', '/data/v2/diff/watermelon_sync_v1/:cursor.json', ({ params }, { catalogue }) => {
    const changes = catalogue.changes(Number(params.cursor));
    return changes && json(changes, fresh);
  }),
  // A base file holds everything as of its cursor or later, for whoever found no diff.
  route('GET', '/data/v2/base/:cursor.json', ({ params }, { catalogue }) =>
    catalogue.changes(Number(params.cursor)) ? json(catalogue.changes(), fresh) : undefined,
  ),
  route('GET', '/data/v2/translations/:language/current.json', ({ params }, { catalogue }) => {
    const changes = catalogue.translations(params.language ?? '');
    return changes && json(changes, fresh);
  }),
  route('GET', '/data/v2/translations/:language/diff/watermelon_sync_v1/:cursor.json', ({ params }, { catalogue }) => {
    const changes = catalogue.translations(params.language ?? '', Number(params.cursor));
    return changes && json(changes, fresh);
  }),
  route('GET', '/data/v2/translations/:language/base/:cursor.json', ({ params }, { catalogue }) => {
    const { language = '', cursor } = params;
    return catalogue.translations(language, Number(cursor)) ? json(catalogue.translations(language), fresh) : undefined;
  }),
];
