import { route } from '../http/service';
import { film } from '../media/film';

// Whole talks as files, to keep on the device.

export const download = [
  route('GET', '/talks/:talk/:rendition.mp4', ({ params }, { catalogue }) => {
    const talk = catalogue.talk(params.talk ?? '');
    return talk?.url ? film(params.rendition, talk.duration) : undefined;
  }),
];
