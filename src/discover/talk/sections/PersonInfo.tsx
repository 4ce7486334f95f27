/*
 * Shows a person's picture, name and role in a head, with the biography below. The texts may be
 * null or absent: a missing name leaves an empty text in its place, while role and biography are
 * marked to be hidden when empty.
 */
import { StyleSheet, View } from 'react-native';
import { plimpAvatar } from '@/data/services/imagePresets';
import { inOwnDirection } from '@/i18n/inOwnDirection';
import { CacheableImage } from '@/ui/CacheableImage';
import { colors } from '@/ui/colors';
import { AVATAR_SIZE } from '@/ui/metrics';
import { Typography } from '@/ui/Typography';
import { useRouteAppTheme } from '@/ui/theme';
import { Avatar } from './Avatar';

interface Props {
  readonly imageUrl?: string | null;
  readonly name?: string | null;
  /** What the person does, in a few words. */
  readonly description?: string | null;
  readonly bio?: string | null;
}

/** A speaker of a talk. */
export function PersonInfo({ imageUrl, name, description, bio }: Props) {
  const isLight = useRouteAppTheme() === 'light';
  // Null, undefined and an empty address all lead to the drawn Avatar. An empty biography is
  // passed on as it is, without being given a direction.
  return (
    <View style={styles.person}>
      <View style={styles.head}>
        {imageUrl ? (
          <CacheableImage source={{ uri: plimpAvatar(imageUrl) }} contentFit="cover" style={styles.picture} />
        ) : (
          <Avatar />
        )}
        <View style={styles.names}>
          <Typography type="body1" weight="bold" testID="PersonInfo_Name">
            {name ?? ''}
          </Typography>
          <Typography
            type="body2"
            color={isLight ? colors.light.tertiary : colors.dark.tertiary}
            hideIfEmpty
            testID="PersonInfo_Role"
          >
            {description}
          </Typography>
        </View>
      </View>
      <Typography type="body2" hideIfEmpty testID="PersonInfo_Bio">
        {bio && inOwnDirection(bio)}
      </Typography>
    </View>
  );
}

/**
 * Half the side as radius makes the picture a circle. It has the size of Avatar, so names begin at
 * the same distance either way.
 */
const styles = StyleSheet.create({
  person: { gap: 10 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  picture: { width: AVATAR_SIZE, height: AVATAR_SIZE, borderRadius: AVATAR_SIZE / 2, overflow: 'hidden' },
  names: { flex: 1, gap: 2 },
});
