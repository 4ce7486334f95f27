export interface AlertButton {
  readonly text: string;
  readonly style?: 'default' | 'cancel' | 'destructive';
  readonly onPress?: () => void;
}

export interface Alert {
  /** The system's own dialog. It goes only through one of its buttons; one "OK" when none are given. */
  show(title: string, message?: string, buttons?: readonly AlertButton[]): void;
}
