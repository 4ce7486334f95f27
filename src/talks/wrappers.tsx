/** Components that get their talk from whoever draws them, else from the screen that they stand on. */
import type { ComponentType } from 'react';
import type { VideoRecord, VideoTranslationRecord } from '@/data/queries/videos';
import { useVideoTranslation } from '@/data/wiring/videoTranslations';
import { useAppLocale } from '@/i18n/LocaleProvider';
import { useRouteOrNull } from '@/ui/theme';
import { useVideo } from './queries';

type Id = string | number | null | undefined;

interface TalkProps {
  readonly video?: VideoRecord | null;
  readonly id?: Id;
}

/** The talk named by the component's own `id`, else by the screen's `videoId`. */
export function withVideoFromRouteOrProp<P extends { readonly video?: VideoRecord | null }>(
  Component: ComponentType<P>,
): ComponentType<Omit<P, 'video'> & TalkProps> {
  function WithVideoRead(props: Omit<P, 'video'> & TalkProps) {
    const route = useRouteOrNull();
    const { data } = useVideo(props.id ?? (route?.params?.videoId as Id));
    return <Component {...(props as unknown as P)} video={data ?? undefined} />;
  }
  function WithVideo(props: Omit<P, 'video'> & TalkProps) {
    return props.video ? <Component {...(props as unknown as P)} /> : <WithVideoRead {...props} />;
  }
  return WithVideo;
}

/** The language that the app's texts are in, unless the caller names another. */
export function withAppLocale<P extends { readonly appLocale?: string }>(Component: ComponentType<P>) {
  return function WithAppLocale(props: P) {
    const appLocale = useAppLocale();
    return <Component {...props} appLocale={props.appLocale ?? appLocale} />;
  };
}

export interface TranslatedTalkProps {
  readonly video: VideoRecord | null;
  readonly translation: VideoTranslationRecord | undefined;
  /** The talk itself is being read. */
  readonly isFetching: boolean;
  readonly appLocale: string;
}

/** The talk that the screen was opened for, with its texts in the app's language. */
export function withTranslatedVideoFromRouteOrProp<P extends object>(
  Component: ComponentType<P & TranslatedTalkProps>,
) {
  type Props = Omit<P, keyof TranslatedTalkProps> & TalkProps & { readonly appLocale?: string };
  return withAppLocale(function WithTranslatedVideo(props: Props) {
    const ownLocale = useAppLocale();
    const appLocale = props.appLocale || ownLocale;
    const route = useRouteOrNull();
    const id = props.video?.id ?? props.id ?? (route?.params?.id as Id);
    const { data, isFetching } = useVideo(id);
    const video = props.video ?? data ?? null;
    const translation = useVideoTranslation(video?.id ?? id, appLocale).data ?? undefined;
    return (
      <Component
        {...(props as unknown as P)}
        video={video}
        translation={translation}
        isFetching={isFetching}
        appLocale={appLocale}
      />
    );
  });
}
