import { memo, useRef, useState } from 'react';
import { type StyleProp, StyleSheet, type View, type ViewStyle } from 'react-native';
import type { VideoRecord } from '@/data/queries/videos';
import { useTranslate } from '@/i18n/LocaleProvider';
import { decodeHtmlEntities } from '@/ui/decodeHtmlEntities';
import { Touchable } from '@/ui/Touchable';
import { useRouteAppTheme } from '@/ui/theme';
import { type CardOfMenu, ContentMenu, type MenuAnchor } from './ContentMenu';
import { ThreeDots } from './icons';

interface ContentDropDownProps extends CardOfMenu {
  readonly video?: VideoRecord | null;
  /** The talk's name as the card shows it; its own when absent. */
  readonly title?: string;
  /** Where the dots stand. */
  readonly style?: StyleProp<ViewStyle>;
}

/** What the dots take of a card's text. */
export const MENU_ROOM = { width: 18, height: 24 };

/**
 * The three dots of a talk's card. They lie above the card's own button and not within it, where a screen reader would
 * not find them. Long lists carry many of them, so what the menu has to know is only asked for once a finger is on its
 * button.
 */
export const ContentDropDown = memo(function ContentDropDown({
  video,
  title = video?.title,
  style,
  ...card
}: ContentDropDownProps) {
  const t = useTranslate();
  const isLight = useRouteAppTheme() === 'light';
  const [isTouched, setIsTouched] = useState(false);
  const [isOpen, setIsOpen] = useState(false);
  const [anchor, setAnchor] = useState<MenuAnchor>();
  const button = useRef<View>(null);
  if (!video) return null;

  const press = () => {
    setIsTouched(true);
    setAnchor(undefined);
    setIsOpen((was) => !was);
    button.current?.measure((_x, _y, width, height, pageX, pageY) => setAnchor({ x: pageX, y: pageY + height, width }));
  };
  return (
    <>
      <Touchable
        ref={button}
        onPressIn={() => setIsTouched(true)}
        onPress={press}
        hitSlop={HIT_SLOP}
        style={[styles.button, style]}
        accessibilityLabel={[t('a11y.content.moreOptions'), decodeHtmlEntities(title)].filter(Boolean).join(', ')}
        testID="ContentDropDown_MenuButton"
      >
        <ThreeDots color={isLight ? '#222' : '#fff'} />
      </Touchable>
      {isTouched && (
        <ContentMenu {...card} video={video} anchor={isOpen ? anchor : undefined} onClose={() => setIsOpen(false)} />
      )}
    </>
  );
}, isSameCard);

function isSameCard(before: ContentDropDownProps, after: ContentDropDownProps): boolean {
  return (
    before.video?.id === after.video?.id &&
    before.title === after.title &&
    before.isSwipeable === after.isSwipeable &&
    before.listName === after.listName &&
    before.engagementSourceContext === after.engagementSourceContext &&
    before.style === after.style
  );
}

const HIT_SLOP = { top: 10, bottom: 10, left: 14, right: 14 };

const styles = StyleSheet.create({
  // The dots themselves, not their box, end with the text below them.
  button: { marginEnd: -6 },
});
