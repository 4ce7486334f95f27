import type { ReactNode } from 'react';
import { Modal, type ModalProps } from 'react-native';

interface Props {
  readonly visible: boolean;
  /** What a screen reader calls the layer. */
  readonly label: string;
  readonly onBack: () => void;
  readonly animationType?: ModalProps['animationType'];
  readonly children?: ReactNode;
}

/** A transparent layer over everything else. Back belongs to it while it is open. */
export function ModalLayer({ visible, label, onBack, animationType = 'none', children }: Props) {
  return (
    <Modal
      {...{ 'aria-label': label }}
      transparent
      statusBarTranslucent
      visible={visible}
      animationType={animationType}
      onRequestClose={onBack}
    >
      {children}
    </Modal>
  );
}
