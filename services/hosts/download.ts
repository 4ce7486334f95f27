import { fileURLToPath } from 'node:url';
import { fileBytes } from '../http/body';
import { route } from '../http/service';
import { clip, MEDIA_FILES } from '../media/clip';

// Whole talks as files, to keep on the device.
export const download = [
  route('GET', '/talks/:talk/:rendition.mp4', async ({ params }, { catalogue }) => {
    const file = clip.renditions[params.rendition as keyof typeof clip.renditions];
    if (!file || !catalogue.talk(params.talk ?? '')?.url) return undefined;
    const body = await fileBytes(fileURLToPath(new URL(file, MEDIA_FILES)));
    return { headers: { 'content-type': 'video/mp4' }, body };
  }),
];
