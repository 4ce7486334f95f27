import { Text, View } from 'react-native';
import { Heartbeater } from '@/account/Heartbeater';
import './testAccess';

export function App() {
  return (
    <View>
      <Heartbeater />
      <Text>VYK</Text>
    </View>
  );
}
