import { route } from '../http/service';
import { pictureAt } from '../pictures/pictureAt';

// The plain addresses, in the size in which a picture was handed in.
export const images = [route('GET', '/*', ({ path, query }, { catalogue }) => pictureAt(path, query, catalogue))];
