import muxReactNativeVideo from '@mux/mux-data-react-native-video';
import { type RefObject, useEffect, useState } from 'react';
import Video, { type ReactVideoProps, type VideoRef } from 'react-native-video';
import { ofService } from '../ofService';
import type { MuxOptions } from './types';

interface Props extends ReactVideoProps {
  readonly ref: RefObject<VideoRef | null>;
  readonly muxOptions: MuxOptions | undefined;
}

const ENV_KEY = process.env.EXPO_PUBLIC_MUX_ENV_KEY;
const MeasuredVideo = muxReactNativeVideo<Omit<Props, 'muxOptions'>>(Video);

function MeasuredPlayer({ muxOptions, ref, ...props }: Props) {
  const [first] = useState(() => ({ ...muxOptions, data: { env_key: ENV_KEY, ...muxOptions?.data } }));
  useEffect(() => {
    const view = ref.current as (VideoRef & { mux?: { updateData(data: object | undefined): void } }) | null;
    view?.mux?.updateData(muxOptions?.data);
  }, [ref, muxOptions]);
  return <MeasuredVideo {...props} ref={ref} muxOptions={first} />;
}

const PlainPlayer = ({ muxOptions: _, ...props }: Props) => <Video {...props} />;

/** The device's player, watched by the video statistics where the build has a key for them. */
export const DevicePlayer = ofService('Mux', ENV_KEY, MeasuredPlayer, PlainPlayer);
