/*
 * Asks the person a question, either in a dialog drawn by the app or in the system's own. The
 * drawn one is controlled from outside: listButtons turns the props into one ordered list, each
 * press calls the caller's function, and the caller then takes the dialog away by its props or by
 * no longer rendering it. The native one is a single call whose promise gives the answer. The
 * download question exists in both forms, and all of them hang on DialogConfirm as properties.
 */
import { ScrollView, StyleSheet, View } from 'react-native';
import { t } from '@/i18n/t';
import { alert } from '@/platform/alert';
import { colors } from './colors';
import { fillParent } from './fillParent';
import { ModalLayer } from './ModalLayer';
import { useIsLookedAt } from './navigation/useIsLookedAt';
import { Touchable } from './Touchable';
import { Typography } from './Typography';
import { useRouteAppTheme } from './theme';

export interface DialogButton {
  readonly label: string;
  /**
   * Without it the button is still drawn, but a press does nothing.
   */
  readonly onPress?: () => void;
  readonly destructive?: boolean;
  readonly testID?: string;
  /**
   * Set on the button that listButtons makes from onPressCancel; it is drawn like the others.
   */
  readonly cancel?: true;
}

export interface DialogConfirmProps {
  readonly visible?: boolean;
  readonly title?: string;
  readonly description?: string;
  /** Come before the cancel and the confirm button. */
  readonly buttons?: readonly DialogButton[];
  /**
   * Its presence is what adds the cancel button; labelCancel alone adds none. The same holds for
   * onPressOk and labelOk.
   */
  readonly onPressCancel?: () => void;
  readonly labelCancel?: string;
  readonly cancelTestID?: string;
  readonly onPressOk?: () => void;
  readonly labelOk?: string;
  readonly labelOkDestructive?: boolean;
  readonly okTestID?: string;
  /** One button below the other. */
  readonly verticalButtons?: boolean;
  /**
   * Also names the dialog for accessibility when it has neither a title nor a description.
   */
  readonly testID?: string;
}

/**
 * Gives the buttons in the order in which they are drawn: one extra button with both callbacks
 * gives extra, cancel, confirm. With no buttons and no callbacks the list is empty.
 */
export function listButtons(props: DialogConfirmProps): readonly DialogButton[] {
  const { buttons = [], onPressCancel, labelCancel, cancelTestID, onPressOk, labelOk, labelOkDestructive } = props;
  // A copy, because the pushes below would otherwise grow the caller's own array at each render.
  const list = [...buttons];
  if (onPressCancel) {
    list.push({
      label: labelCancel ?? t('common.cancel'),
      onPress: onPressCancel,
      testID: cancelTestID,
      cancel: true,
    });
  }
  if (onPressOk) {
    list.push({
      label: labelOk ?? t('common.ok'),
      onPress: onPressOk,
      destructive: labelOkDestructive,
      testID: props.okTestID,
    });
  }
  return list;
}

/**
 * The keys must match what useRouteAppTheme returns, which picks the entry directly.
 */
const THEMES = {
  light: { background: colors.white3, text: colors.black1 },
  dark: { background: colors.black3, text: colors.white1 },
};

/**
 * Stands in for a missing onPress and is handed to the layer as its back action, so going back
 * does not dismiss the question.
 */
const stay = () => {};

/** A question over the whole screen. Only its buttons answer it; the caller closes it. */
export function DialogConfirm(props: DialogConfirmProps) {
  const { visible = false, title, description, verticalButtons = false, testID = 'DialogConfirm' } = props;
  const { background, text } = THEMES[useRouteAppTheme()];
  // Used by the backdrop and the box alike. The backdrop is a sibling behind the box, not its
  // parent, since its opacity of 0.7 would otherwise make the box and its text see-through as
  // well.
  const backgroundColor = { backgroundColor: background };
  // A link from outside opens its page behind the question, which waits for the way back.
  const isLookedAt = useIsLookedAt();
  // The label skips empty texts, so a title of '' gives way to the description. The test ID sits
  // on a view of its own, one unit in size, and collapsable={false} keeps Android from dropping
  // that view as needless.
  return (
    <ModalLayer
      visible={visible && isLookedAt}
      label={title || description || testID}
      onBack={stay}
      animationType="fade"
    >
      <View style={[styles.backdrop, backgroundColor]} />
      <View style={styles.center}>
        <View style={[styles.box, backgroundColor]}>
          <View accessible={false} collapsable={false} style={styles.mark} testID={testID} />
          <ScrollView style={styles.text}>
            {title ? (
              <Typography accessibilityRole="header" type="subHeader1" weight="semibold" color={text}>
                {title}
              </Typography>
            ) : null}
            {description ? (
              <Typography type="body1" color={text} style={styles.description}>
                {description}
              </Typography>
            ) : null}
          </ScrollView>
          <View style={verticalButtons ? styles.column : styles.row}>
            {listButtons(props).map((button, index) => (
              <Touchable
                // biome-ignore lint/suspicious/noArrayIndexKey: two buttons may bear the same label
                key={index}
                onPress={button.onPress ?? stay}
                style={styles.button}
                testID={button.testID}
              >
                <Typography
                  type="body1"
                  weight="semibold"
                  textAlign={verticalButtons ? 'right' : 'center'}
                  color={button.destructive ? colors.red1 : colors.blue1}
                >
                  {button.label}
                </Typography>
              </Touchable>
            ))}
          </View>
        </View>
      </View>
    </ModalLayer>
  );
}

/**
 * Both labels are required, because askNatively has no default words for them, unlike listButtons.
 */
interface StaticQuestion {
  readonly title: string;
  readonly description?: string;
  readonly labelOk: string;
  readonly labelCancel: string;
}

type Answer = 'OK' | 'CANCEL';

/** The same kind of question in the system's own dialog. */
function askNatively({ title, description, labelOk, labelCancel }: StaticQuestion): Promise<Answer> {
  // Only the two buttons resolve the promise, and nothing here rejects it, so code that awaits it
  // goes on after a press.
  return new Promise((resolve) => {
    alert.show(title, description, [
      { text: labelCancel, style: 'cancel', onPress: () => resolve('CANCEL') },
      { text: labelOk, onPress: () => resolve('OK') },
    ]);
  });
}

/**
 * All three are required, and each should also take the dialog away: it is rendered with visible
 * fixed to true and does not close itself.
 */
interface DownloadProps {
  readonly onPressWifi: () => void;
  readonly onPressCellular: () => void;
  readonly onPressCancel: () => void;
}

/**
 * The common start of the translation keys: with ".title" it becomes
 * "engagement.download.dialogNoWifi.title".
 */
const NO_WIFI = 'engagement.download.dialogNoWifi';

/** Asked when a download is wanted on a connection that costs money. */
function DownloadDialog({ onPressWifi, onPressCellular, onPressCancel }: DownloadProps) {
  // Cancel is passed in buttons rather than as onPressCancel, so the order is exactly the one
  // written here and each button has its own test ID.
  return (
    <DialogConfirm
      visible
      testID="CellularDownloadDialog"
      title={t(`${NO_WIFI}.title`)}
      description={t(`${NO_WIFI}.description`)}
      verticalButtons
      buttons={[
        { label: t(`${NO_WIFI}.useCellular`), onPress: onPressCellular, testID: 'DownloadDialog_UseCellular' },
        { label: t(`${NO_WIFI}.useWifi`), onPress: onPressWifi, testID: 'DownloadDialog_UseWifi' },
        { label: t('common.cancel'), onPress: onPressCancel, testID: 'DownloadDialog_Cancel' },
      ]}
    />
  );
}

/** "OK" downloads now, "CANCEL" does not. */
function askForDownload(): Promise<Answer> {
  // Has two answers where the drawn dialog has three: waiting for Wi-Fi cannot be chosen here. The
  // English words step in if the translation comes back empty.
  return askNatively({
    title: t(`${NO_WIFI}.title`),
    description: t(`${NO_WIFI}.description`),
    labelOk: t(`${NO_WIFI}.useCellular`) || 'Download now',
    labelCancel: t('common.cancel'),
  });
}

// Properties of the component, so one import brings every form of the question.
DialogConfirm.Static = askNatively;
DialogConfirm.Download = DownloadDialog;
DialogConfirm.DownloadStatic = askForDownload;

const styles = StyleSheet.create({
  backdrop: { ...fillParent, opacity: 0.7 },
  center: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: 24 },
  box: {
    width: '100%',
    maxWidth: 360,
    maxHeight: '100%',
    padding: 24,
    paddingBottom: 12,
    borderRadius: 12,
    boxShadow: '0 8px 32px rgba(0, 0, 0, 0.3)',
  },
  mark: { position: 'absolute', top: 0, start: 0, width: 1, height: 1 },
  // Where there is no room for all of it, the text scrolls and the buttons stay: nothing else closes the question.
  text: { flexGrow: 0, flexShrink: 1 },
  description: { marginTop: 8 },
  row: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'flex-end', marginTop: 16 },
  column: { alignItems: 'flex-end', marginTop: 16 },
  button: { minHeight: 44, minWidth: 44, justifyContent: 'center', paddingHorizontal: 8 },
});
