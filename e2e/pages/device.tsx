import { useState } from 'react';
import { AppRegistry, Modal, Text, View } from 'react-native';
import { alert } from '@/platform/alert';
import { AppRoot } from '@/platform/appRoot';
import { backButton } from '@/platform/backButton';
import { layoutDirection } from '@/platform/layoutDirection';
import { links } from '@/platform/links';
import { Picture } from '@/platform/picture';
import { screen } from '@/platform/screen';
import { share } from '@/platform/share';
import { useObservable } from '@/platform/useObservable';

const device = { alert, backButton, layoutDirection, links, share };
declare global {
  interface Window {
    device: typeof device;
    openModal(): void;
  }
}
window.device = device;

const PIXEL = 'data:image/svg+xml,<svg xmlns="http://www.w3.org/2000/svg" width="40" height="30"/>';

function DevicePage() {
  const { insets } = useObservable(screen);
  const [isModalOpen, setModalOpen] = useState(false);
  const [reports, setReports] = useState('');
  window.openModal = () => setModalOpen(true);
  return (
    <View style={{ paddingTop: insets.top }}>
      <View testID="start" style={{ width: 10, height: 10, marginStart: 30 }} />
      <Text testID="reports">{reports}</Text>
      <View style={{ width: 80, height: 60 }}>
        <Picture
          uri={PIXEL}
          fadeMs={1}
          onLoad={({ width, height }) => {
            const isSeen = document.querySelector('img')?.style.opacity !== '0';
            setReports((before) => `${before} loaded ${width}x${height}, ${isSeen ? 'seen' : 'hidden'}`);
          }}
        />
        <Picture uri="/missing.png" onError={(message) => setReports((before) => `${before} error ${message}`)} />
      </View>
      <Modal visible={isModalOpen} onRequestClose={() => setModalOpen(false)}>
        <Text>modal</Text>
      </Modal>
    </View>
  );
}

AppRegistry.registerComponent('device', () => () => (
  <AppRoot>
    <DevicePage />
  </AppRoot>
));
AppRegistry.runApplication('device', { rootTag: document.getElementById('root') });
