/*
 * Shows the user's picture and name at the top of the settings, following the profile in the user
 * store. Without a profile it still renders, with the default avatar and a general title, so the
 * page needs no separate signed-out header.
 */
import { StyleSheet, View } from 'react-native';
import { useUserStore } from '@/account/stores/user';
import { Avatar } from '@/discover/talk/sections/Avatar';
import { useTranslate } from '@/i18n/LocaleProvider';
import { CacheableImage } from '@/ui/CacheableImage';
import { GUTTER_VERTICAL, GUTTER_VERTICAL_SMALL, HEADER_HEIGHT } from '@/ui/metrics';
import { Typography } from '@/ui/Typography';
import { ScreenHeader } from './ScreenHeader';

/** Whose settings these are. */
export function Header() {
  const t = useTranslate();
  const profile = useUserStore((user) => user.profile);
  // Missing and empty parts are dropped before joining, so a lone first name "Ann" gives "Ann"
  // without a trailing space. With neither part the result is empty and the title takes over.
  const name = [profile?.first_name, profile?.last_name].filter(Boolean).join(' ');
  const image = profile?.image;
  return (
    <ScreenHeader testID="ProfileHeader">
      <View style={styles.row}>
        {typeof image === 'string' && image ? (
          <CacheableImage source={{ uri: image }} resizeMode="cover" style={styles.picture} />
        ) : (
          <Avatar />
        )}
        <View style={styles.name}>
          <Typography type="h3" weight="semibold" accessibilityRole="header">
            {name || t('user.tabTitle')}
          </Typography>
        </View>
      </View>
    </ScreenHeader>
  );
}

/**
 * A radius of half the side turns the square picture into a circle.
 */
const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    marginTop: GUTTER_VERTICAL_SMALL,
    marginBottom: GUTTER_VERTICAL,
  },
  picture: { width: HEADER_HEIGHT, height: HEADER_HEIGHT, borderRadius: HEADER_HEIGHT / 2 },
  name: { flex: 1, paddingStart: 11 },
});
