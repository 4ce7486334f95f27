import type { Connectivity } from '@/platform/connectivity/types';
import type { PermissionStatus } from '@/platform/notificationPermission/types';
import type { Insets } from '@/platform/screen/types';
import type { RecordedCall } from '@/platform/testConsole';

declare global {
  interface Window {
    /** What the browser side of the platform offers to tests. */
    readonly __platform: {
      readonly calls: readonly RecordedCall[];
      setAppState(state: 'active' | 'inactive' | 'background'): void;
      setConnectivity(setting: {
        readonly isConnected: boolean | null;
        readonly type?: Connectivity['type'];
        readonly expensive?: boolean;
      }): void;
      setInsets(insets: Partial<Insets>): void;
      setFontScale(scale: number): void;
      setNotificationPermission(status: PermissionStatus): void;
      pressBack(): void;
      /** A button of the browser's own media controls. */
      pressMediaControl(action: MediaSessionAction): void;
      mediaControlsTime(): MediaPositionState | undefined;
      openLink(url: string): void;
      refuseLinks(refuse: boolean): void;
      /** The tap on a notification with this payload. */
      clickNotification(payload: unknown): void;
      exportDatabase(name: string): Promise<Uint8Array>;
      importDatabase(name: string, bytes: Uint8Array): Promise<void>;
      keyValue(): Promise<Readonly<Record<string, string>>>;
      setKeyValue(pairs: Readonly<Record<string, string>>): Promise<void>;
      /** Holds for the next start. */
      fail(facility: string, operation: string, fault: 'error' | 'hang'): void;
    };
  }
}
