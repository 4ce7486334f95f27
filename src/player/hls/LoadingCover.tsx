import { ActivityIndicator, StyleSheet, View, type ViewStyle } from 'react-native';
import { plimpFull } from '@/data/services/imagePresets';
import { CacheableImage } from '@/ui/CacheableImage';
import { colors } from '@/ui/colors';
import { fillParent } from '@/ui/fillParent';

interface LoadingCoverProps {
  readonly thumbnailUrl: string | undefined;
  /** The talk couldn't be had: it waits for a press on play. */
  readonly isAtRest?: boolean;
}

/** The talk's poster, darkened, until its picture moves. */
export function LoadingCover({ thumbnailUrl, isAtRest = false }: LoadingCoverProps) {
  const uri = thumbnailUrl?.startsWith('http') ? plimpFull(thumbnailUrl) : thumbnailUrl;
  return (
    <View style={[styles.cover, styles.black]} pointerEvents="none">
      {uri && (
        <CacheableImage source={{ uri }} resizeMode="cover" style={fillParent} testID="Player_LoadingThumbnail" />
      )}
      {uri && <View style={[fillParent, styles.veil]} />}
      {!isAtRest && (
        <View style={styles.spinner}>
          <ActivityIndicator size="large" color={colors.white1} />
        </View>
      )}
    </View>
  );
}

export const LanguageSwitchCover = () => <Spinner style={styles.black} />;

/** Lies over the picture and takes no touches. */
export const Spinner = ({ style }: { readonly style?: ViewStyle }) => (
  <View style={[styles.cover, style]} pointerEvents="none" testID="Player_Spinner">
    <ActivityIndicator size="large" color={colors.white1} />
  </View>
);

const styles = StyleSheet.create({
  cover: { ...fillParent, alignItems: 'center', justifyContent: 'center' },
  black: { backgroundColor: 'black' },
  veil: { backgroundColor: 'rgba(0, 0, 0, 0.3)' },
  spinner: { padding: 8, borderRadius: 100, backgroundColor: 'rgba(0, 0, 0, 0.1)' },
});
