/*
 * Draws one picture through the cached image component, first as a small tile for each resize mode
 * and then as a background with text on it. The tiles share a source and a size, so only the fit
 * differs between them.
 */
import { StyleSheet, View } from 'react-native';
import { HOSTS } from '@/platform/hosts';
import { CacheableImage } from '@/ui/CacheableImage';
import { Typography } from '@/ui/Typography';
import { Section, State } from './Section';

const PICTURE = { uri: `${HOSTS.images.replace('https', 'http')}/gallery/picture.jpg` };
/**
 * `as const` keeps the literal types that `resizeMode` takes; each mode is also its tile's
 * caption.
 */
const FITS = ['cover', 'contain', 'stretch', 'center'] as const;

export function PictureSection() {
  return (
    <Section title="CacheableImage">
      <View style={styles.row}>
        {FITS.map((resizeMode) => (
          <State key={resizeMode} title={resizeMode}>
            <CacheableImage source={PICTURE} resizeMode={resizeMode} style={styles.picture} />
          </State>
        ))}
      </View>
      <CacheableImage isBackground source={PICTURE} style={styles.background}>
        <Typography type="h4" color="white">
          isBackground
        </Typography>
      </CacheableImage>
    </Section>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  picture: { width: 72, height: 72, backgroundColor: '#80808040' },
  background: { minHeight: 90, padding: 12, borderRadius: 8 },
});
