/*
 * Plays the loader in a loop, 80 points square in the middle of a box of 200. It takes no props,
 * so memo spares it its parent's redraws.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import loader from '@/assets/animations/loader.json';
import { Animation } from '@/platform/animation';

const styles = StyleSheet.create({
  box: { width: 200, height: 200, alignItems: 'center', justifyContent: 'center' },
  player: { width: 80, height: 80 },
});

/** The app's looping loader. */
export const LoaderAnimation = memo(() => (
  <View style={styles.box}>
    <Animation source={loader} style={styles.player} isLooping />
  </View>
));
