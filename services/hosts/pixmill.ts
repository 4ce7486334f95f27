import { route } from '../http/service';
import { pictureAt } from '../pictures/pictureAt';

// The resizer: the picture's own address without its scheme, the wanted size in the query.
export const pixmill = [
  route('GET', '/r/*', ({ path, query }, { catalogue }) =>
    pictureAt(path.replace(/^\/r\/[^/]+/, ''), query, catalogue),
  ),
];
