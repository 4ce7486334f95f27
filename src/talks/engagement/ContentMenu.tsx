/*
 * Draws the popup of actions for one talk and carries them out. ContentMenu gathers the talk's
 * engagement state and dubbing data, decides from them which rows may appear, and hands the rows
 * to MenuLayer, which places them beside the measured button. It stays mounted without an anchor
 * while closed, so its hooks can load data before the box is seen. An opening mounts the rows
 * afresh, and AsOpened then fixes for that opening whether Share and Download are there. A chosen
 * row acts first and closes the menu second.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useUserStore } from '@/account/stores/user';
import { isDownloadDisabledForDub, useVideoVocariData } from '@/data/dubbing/dubbedTalk';
import type { VideoRecord } from '@/data/queries/videos';
import { useTranslate } from '@/i18n/LocaleProvider';
import { isRTLLocale } from '@/i18n/locale';
import { screen } from '@/platform/screen';
import { useObservable } from '@/platform/useObservable';
import { FILTERS_ENUM, type ListName } from '@/talks/cards/filters';
import { colors } from '@/ui/colors';
import { ModalLayer } from '@/ui/ModalLayer';
import { useIsLookedAt } from '@/ui/navigation/useIsLookedAt';
import { Touchable } from '@/ui/Touchable';
import { Typography } from '@/ui/Typography';
import { useRouteAppTheme } from '@/ui/theme';
import { DROPDOWN_INSET, DROPDOWN_WIDTH, getDropdownLeft } from './dropdownPosition';
import { canOfferDownload, useDownloadPress } from './EngagementDialogs';
import { Download, Downloaded, IconTrash, QueueAdd, QueueAdded, Share } from './icons';
import { isDownloading, useEngagement } from './useEngagement';

/** The lower edge of the menu's button, in the screen's coordinates. */
export interface MenuAnchor {
  readonly x: number;
  /**
   * ContentDropDown adds the button's height to its page position: a button at 300 that is 20 high
   * gives 320. MenuLayer starts the box 30 above that, at 290, so it covers the button.
   */
  readonly y: number;
  readonly width: number;
}

/** The card that the menu belongs to. */
export interface CardOfMenu {
  readonly listName?: ListName;
  readonly isSwipeable?: boolean;
  /** Opens or closes the swipe card that the menu stands on. */
  readonly setIsOpenSwipeable?: (next: (isOpen: boolean) => boolean) => void;
  readonly engagementSourceContext?: string;
}

interface Props extends CardOfMenu {
  readonly video: VideoRecord;
  /** Closed without one. */
  readonly anchor: MenuAnchor | undefined;
  readonly onClose: () => void;
}

const ICON = 16;
/** As wide as large text makes the menu, in its usual widths. */
const WIDEST = 1.6;
const SHARE_DELAY_MS = 400; // two layers at once would hide each other on some devices
const THEMES = {
  light: { active: colors.red1, inactive: colors.black1, box: colors.white1, border: colors.white3 },
  dark: { active: colors.white1, inactive: colors.gray2, box: colors.black0, border: colors.black4 },
};

/** Save, share, download and remove: what a card offers besides opening its talk. */
export function ContentMenu({ video, anchor, onClose, ...card }: Props) {
  const { listName, isSwipeable = false, setIsOpenSwipeable, engagementSourceContext } = card;
  const t = useTranslate();
  const { active, inactive } = THEMES[useRouteAppTheme()];
  const isAuthenticated = useUserStore((user) => user.isAuthenticated);
  const engagement = useEngagement(video, isAuthenticated, engagementSourceContext);
  const { pressDownload, dialogs } = useDownloadPress(engagement);
  const { data: dubbing } = useVideoVocariData(video.id);
  // Stands below the last hook, since hooks have to run in the same order on every render, with or
  // without an engagement.
  if (!engagement) return null;

  const { isSaved, isDownloaded, isDownloadable, onPressSave, onPressShare } = engagement;
  // Only a definite false refuses the download; undefined means that the answer is still to come.
  // Dubbing that has not loaded counts as no dubbed streams, so the row isn't hidden early on a
  // guess.
  const isRefused =
    isDownloadable === false ||
    isDownloadDisabledForDub({
      hasDubbedStreams: dubbing?.hasDubbedStreams ?? false,
      isDownloaded,
      isDownloading: isDownloading(engagement),
    });
  // Until both answers are in, the Download row is drawn without a press handler. It holds its
  // place and becomes pressable when they arrive.
  const isKnown = isDownloadable !== undefined && dubbing !== undefined;
  // In the downloads list the row appears only for a talk that is downloaded. Elsewhere the list
  // sets no limit, but a YouTube talk never gets the row.
  const canHaveDownload = (listName !== FILTERS_ENUM.DOWNLOADS || isDownloaded) && canOfferDownload(video);
  // What removing means depends on the list. The saved list uses the same press as the Save row,
  // which is hidden there. The downloads list goes through pressDownload, which asks before it
  // deletes a finished download. Any other list flips the swipe card open or closed, and without a
  // setter nothing happens.
  const remove = () => {
    if (listName === FILTERS_ENUM.SAVED_LIST) void onPressSave();
    else if (listName === FILTERS_ENUM.DOWNLOADS) pressDownload();
    else setIsOpenSwipeable?.((isOpen) => !isOpen);
  };
  // Wraps an action as a press handler. It doesn't wait for the action, so a slow save or download
  // doesn't hold the menu open.
  const thenClose = (act: () => void) => () => {
    act();
    onClose();
  };

  // The dialogs stand beside MenuLayer, not in it: the press that opens one also closes the menu,
  // and would otherwise take the dialog away with it.
  return (
    <>
      <MenuLayer anchor={anchor} onClose={onClose}>
        {listName !== FILTERS_ENUM.SAVED_LIST && (
          <Item
            name="Save"
            label={t('a11y.content.save')}
            icon={isSaved ? <QueueAdded size={ICON} color={active} /> : <QueueAdd size={ICON} color={inactive} />}
            text={t(isSaved ? 'engagement.labels.saved' : 'engagement.labels.save')}
            onPress={thenClose(onPressSave)}
          />
        )}
        {/* Without its name in the address the link would lead nowhere. */}
        <AsOpened isDrawn={Boolean(video.slug)}>
          <Item
            name="Share"
            label={t('a11y.content.share')}
            icon={<Share size={ICON} color={inactive} />}
            text={t('engagement.labels.share')}
            onPress={thenClose(() => setTimeout(onPressShare, SHARE_DELAY_MS))}
          />
        </AsOpened>
        <AsOpened isDrawn={canHaveDownload && !isRefused}>
          <Item
            name="Download"
            label={t('a11y.content.download')}
            icon={isDownloaded ? <Downloaded size={ICON} color={active} /> : <Download size={ICON} color={inactive} />}
            text={t(isDownloaded ? 'engagement.labels.downloaded' : 'engagement.labels.download')}
            onPress={isKnown && !isRefused ? thenClose(pressDownload) : undefined}
          />
        </AsOpened>
        {isSwipeable && (
          <Item
            name="Remove"
            label={t('a11y.content.remove')}
            icon={<IconTrash size={ICON} color={inactive} />}
            text={t('common.remove')}
            onPress={thenClose(remove)}
          />
        )}
      </MenuLayer>
      {dialogs}
    </>
  );
}

interface LayerProps extends Pick<Props, 'anchor' | 'onClose'> {
  readonly children: ReactNode;
}

function MenuLayer({ anchor, onClose, children }: LayerProps) {
  const t = useTranslate();
  const { width: screenWidth, height: screenHeight, fontScale } = useObservable(screen);
  const { box, border } = THEMES[useRouteAppTheme()];
  // 0 until the first layout, so the first frame is placed as if the box had no height, and
  // onLayout then corrects it. On a screen 800 high, a box of 170 may start no lower than 630 less
  // the inset. The height is kept while the menu is closed, because MenuLayer itself stays
  // mounted.
  const [boxHeight, setBoxHeight] = useState(0);
  const isLookedAt = useIsLookedAt();
  // A link from outside opens its page behind the menu. What is pressed there would still be done to the card's talk.
  useEffect(() => {
    if (anchor && !isLookedAt) onClose();
  }, [anchor, isLookedAt, onClose]);
  if (!anchor) return null;

  // The font scale is held between 1 and 1.6: at 0.85 the menu keeps its usual width, at 1.3 it is
  // 1.3 times as wide, and at 2 it stops at 1.6 times.
  const width = DROPDOWN_WIDTH * Math.min(Math.max(fontScale, 1), WIDEST);
  const start = getDropdownLeft({ iconX: anchor.x, iconWidth: anchor.width, screenWidth, isRTL: isRTLLocale(), width });
  // The menu of a card at the lower end of the screen moves up, so that its last row can be pressed.
  const top = Math.min(anchor.y - 30, screenHeight - boxHeight - DROPDOWN_INSET);
  return (
    <ModalLayer visible label={t('a11y.content.moreOptions')} onBack={onClose}>
      <Touchable
        withoutFeedback
        accessible={false}
        aria-hidden
        tabIndex={-1}
        onPress={onClose}
        style={StyleSheet.absoluteFill}
        testID="ContentDropDown_Overlay"
      />
      <View
        accessible={false}
        role="menu"
        onLayout={({ nativeEvent }) => setBoxHeight(nativeEvent.layout.height)}
        style={[styles.box, { start, top, width, backgroundColor: box, borderColor: border }]}
        testID="ContentDropDown_Menu"
      >
        {children}
      </View>
    </ModalLayer>
  );
}

/** An item that came or went under the finger would have the next one pressed in its place. */
function AsOpened({ isDrawn, children }: { readonly isDrawn: boolean; readonly children: ReactNode }) {
  // useState takes its argument only on mounting, so later changes of isDrawn are ignored until
  // the menu is opened again. If a download is refused while the menu is open, its row stays but
  // loses its handler. The children themselves still update.
  const [wasDrawn] = useState(isDrawn);
  return wasDrawn ? children : null;
}

interface ItemProps {
  readonly name: string;
  readonly label: string;
  readonly icon: ReactNode;
  readonly text: string;
  /** Absent while it isn't known whether it can be done. */
  readonly onPress: (() => void) | undefined;
}

/**
 * The name goes into the testID untranslated, so "Save" gives ContentDropDown_Save in whatever
 * language the text is shown.
 */
function Item({ name, label, icon, text, onPress }: ItemProps) {
  return (
    <Touchable
      onPress={onPress}
      accessibilityRole="menuitem"
      accessibilityLabel={label}
      style={styles.item}
      testID={`ContentDropDown_${name}`}
    >
      <View style={styles.icon}>{icon}</View>
      <Typography type="caption" style={styles.text}>
        {text}
      </Typography>
    </Touchable>
  );
}

/**
 * Rows have a least height, not a fixed one, and their text may shrink beside the icon, so a long
 * translation or large type can wrap.
 */
const styles = StyleSheet.create({
  box: {
    position: 'absolute',
    zIndex: 1,
    paddingVertical: 4,
    borderRadius: 10,
    borderWidth: 1,
    boxShadow: '0 6px 24px rgba(0, 0, 0, 0.28)',
  },
  item: { flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 40, paddingHorizontal: 14 },
  icon: { flexShrink: 0 },
  text: { flexShrink: 1 },
});
