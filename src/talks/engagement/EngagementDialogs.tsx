import { useState } from 'react';
import type { VideoRecord } from '@/data/queries/videos';
import { useTranslate } from '@/i18n/LocaleProvider';
import { DialogConfirm } from '@/ui/DialogConfirm';
import { type EngagementState, isDownloading } from './useEngagement';

type MediaFields = Partial<Pick<VideoRecord, 'youtubeIdentifier' | 'mediaType'>> & {
  /** As the service names it. */
  readonly youtube_identifier?: string | null;
};

/** Of these there is no file to be had. */
export const isYoutubeTalk = ({ youtubeIdentifier, youtube_identifier, mediaType }: MediaFields): boolean =>
  Boolean(youtubeIdentifier ?? youtube_identifier) || mediaType === 'youtube';

/** Whether a download button may stand beside the other buttons of this talk. */
export const canOfferDownload = (video: MediaFields): boolean => !isYoutubeTalk(video);

export type DownloadQuestion = 'cellular' | 'delete';

/** What has to be asked before a press on a download button is followed; nothing when it is plain what it means. */
export function resolveDownloadQuestion(
  state: Pick<
    EngagementState,
    'isDownloaded' | 'downloadProgress' | 'isConnectionExpensive' | 'allowsCellularDownloads'
  >,
): DownloadQuestion | undefined {
  if (state.isDownloaded) return 'delete';
  const isPlain = isDownloading(state) || !state.isConnectionExpensive || state.allowsCellularDownloads;
  return isPlain ? undefined : 'cellular';
}

/** The press on a download button, and the dialogs that it may open. */
export function useDownloadPress(engagement: EngagementState | undefined) {
  const [question, setQuestion] = useState<DownloadQuestion>();
  return {
    pressDownload() {
      if (!engagement) return;
      const toAsk = resolveDownloadQuestion(engagement);
      if (toAsk) setQuestion(toAsk);
      else void engagement.onPressDownload();
    },
    dialogs: engagement && question && (
      <EngagementDialogs engagement={engagement} question={question} onClose={() => setQuestion(undefined)} />
    ),
  };
}

interface DialogProps {
  readonly engagement: EngagementState;
  readonly question: DownloadQuestion;
  readonly onClose: () => void;
}

function EngagementDialogs({ engagement: { onEngage }, question, onClose }: DialogProps) {
  const t = useTranslate();
  const answer = (action: string, extras?: { readonly expensive: boolean }) => () => {
    void onEngage(action, extras);
    onClose();
  };
  if (question === 'cellular') {
    return (
      <DialogConfirm.Download
        onPressCellular={answer('downloadAdd', { expensive: true })}
        onPressWifi={answer('downloadAdd', { expensive: false })}
        onPressCancel={onClose}
      />
    );
  }
  return (
    <DialogConfirm
      visible
      testID="DeleteDownloadDialog"
      title={t('engagement.download.dialogDelete.title')}
      description={t('engagement.download.dialogDelete.description')}
      onPressCancel={onClose}
      labelCancel={t('common.cancel')}
      cancelTestID="DeleteDownloadDialog_Cancel"
      onPressOk={answer('downloadRemove')}
      labelOk={t('engagement.download.dialogDelete.ok')}
      okTestID="DeleteDownloadDialog_Confirm"
    />
  );
}
