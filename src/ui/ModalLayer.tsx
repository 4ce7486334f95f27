import { type ReactNode, useEffect } from 'react';
import { Modal, type ModalProps } from 'react-native';
import { backButton } from '@/platform/backButton';

interface Props {
  readonly visible: boolean;
  /** What a screen reader calls the layer. */
  readonly label: string;
  readonly onBack: () => void;
  readonly animationType?: ModalProps['animationType'];
  readonly children?: ReactNode;
}

/**
 * A transparent layer over everything else. Back belongs to it while it is open, and not a moment longer: a browser's
 * layer hears the button only once it has come in, and keeps it until it has gone out.
 */
export function ModalLayer({ visible, label, onBack, animationType = 'none', children }: Props) {
  useEffect(() => {
    if (!visible) return;
    return backButton.subscribe(() => {
      onBack();
      return true;
    });
  }, [visible, onBack]);
  return (
    <Modal
      {...{ 'aria-label': label }}
      transparent
      statusBarTranslucent
      visible={visible}
      animationType={visible ? animationType : 'none'}
      onRequestClose={onBack}
    >
      {children}
    </Modal>
  );
}
