import { type ReactNode, useEffect, useLayoutEffect } from 'react';
import { Modal, type ModalProps } from 'react-native';
import { create } from 'zustand';
import { backButton } from '@/platform/backButton';
import { press } from '@/platform/press';
import { useIsLasting } from './useIsLasting';

interface Props {
  readonly visible: boolean;
  /** What a screen reader calls the layer. */
  readonly label: string;
  readonly onBack: () => void;
  readonly animationType?: ModalProps['animationType'];
  /** Nobody asked for it: a finger that is on its way to something else answers nothing here. */
  readonly opensByItself?: boolean;
  readonly children?: ReactNode;
}

const NOTICE_MS = 500; // until somebody has seen that it is there

const useOpenLayers = create(() => ({ count: 0 }));

/** Whether something covers the screens. What comes and goes by itself waits until it can be seen and tapped. */
export const useIsCovered = (): boolean => useOpenLayers(({ count }) => count > 0);

/** For what comes into a page by itself: false until a finger that meant something else has had time to see it. */
export const useIsNoticed = (isThere: boolean): boolean => useIsLasting(isThere, NOTICE_MS);

/**
 * A transparent layer over everything else. Back belongs to it while it is open, and not a moment longer: a browser's
 * layer hears the button only once it has come in, and keeps it until it has gone out.
 */
export function ModalLayer({ visible, label, onBack, animationType = 'none', opensByItself = false, children }: Props) {
  useLayoutEffect(() => {
    if (visible && opensByItself) press.rest(NOTICE_MS);
  }, [visible, opensByItself]);
  useEffect(() => {
    if (!visible) return;
    useOpenLayers.setState(({ count }) => ({ count: count + 1 }));
    return () => useOpenLayers.setState(({ count }) => ({ count: count - 1 }));
  }, [visible]);
  useEffect(() => {
    // Once more when it has been drawn: a busy phone takes a while for that.
    if (visible && opensByItself) press.rest(NOTICE_MS);
  }, [visible, opensByItself]);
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
