import { TOAST_VARIANTS } from '@/core/enums';
import { getRuntimeStore } from '@/core/stores/runtimeStore';
import { t } from '@/i18n/t';
import { toast } from '@/ui/toast/toast';

/** A file on the device, or the playlist that the device's own server hands out. */
export const isLocalSource = (source: string | undefined): source is string =>
  source !== undefined && (!source.startsWith('http') || source.includes('127.0.0.1'));

/** Whether an address can play now: without a network only what lies on the device does. */
export const isWithinReach = (uri: string | undefined, isConnected = getRuntimeStore().isConnected): boolean =>
  isConnected !== false || isLocalSource(uri);

/** For a press on play that can't be followed without a network. */
export const tellOffline = (): void =>
  toast.show({ id: 'player-offline', message: t('error.toasts.offline'), error: true, variant: TOAST_VARIANTS.RED });
