// The shared kit at a glance, in every state: how its developers look at their work, and what the browser tests drive.
// Opened in place of the app by the address /app?gallery; never part of a production build's start.
import { NavigationContainer } from '@react-navigation/native';
import { createStackNavigator } from '@react-navigation/stack';
import { type ComponentType, useEffect, useRef, useState } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { useAppAvailabilityStore } from '@/core/stores/appAvailabilityStore';
import { useRuntimeStore } from '@/core/stores/runtimeStore';
import { LocaleProvider, useTranslate } from '@/i18n/LocaleProvider';
import { AppRoot } from '@/platform/appRoot';
import { connectivity } from '@/platform/connectivity';
import { overrideOf } from '@/platform/testConsole';
import { useObservable } from '@/platform/useObservable';
import { BottomSheet, type BottomSheetHandle } from '@/ui/BottomSheet/BottomSheet';
import { OfflineToaster } from '@/ui/OfflineToaster';
import { ScreenTemplate } from '@/ui/ScreenTemplate';
import { Typography } from '@/ui/Typography';
import { ToasterProvider } from '@/ui/toast/ToasterProvider';
import { ButtonSection, ChoiceSection, IconSection } from './ButtonSection';
import { CardGallery, TalkListGallery } from './CardGallery';
import { FailureSection } from './FailureSection';
import { FormSection } from './FormSection';
import { GallerySwitches } from './GallerySwitches';
import { galleryTheme } from './galleryTheme';
import { ListSection } from './ListSection';
import { OverlaySection } from './OverlaySection';
import { PictureSection } from './PictureSection';
import { PlayerGallery } from './PlayerGallery';
import { TextSection } from './TextSection';

/**
 * Chosen by the value of gallery in the address, as in gallery=talks. Without a value, or with one
 * that isn't listed here, GalleryScreen is shown.
 */
const SCREENS: Readonly<Record<string, ComponentType>> = {
  cards: CardGallery,
  talks: TalkListGallery,
  player: PlayerGallery,
};
// Runs while the module loads, so the call is made before any gallery screen is drawn.
useAppAvailabilityStore.getState().globalGatheringHide();

/**
 * Reads the current report itself instead of taking one as an argument, so it serves both for the
 * first report and as the listener. Unlike followConnectivity, it doesn't ask again while offline,
 * and it passes isExpensive on as the device gives it, for cellular connections too.
 */
const reportConnectivity = () => {
  const { isConnected, isExpensive, type } = connectivity.current();
  useRuntimeStore.getState().setNetworkState({ isConnected, isConnectionExpensive: isExpensive, networkType: type });
};

/**
 * Created outside the component: a navigator made at each render would be a new component type,
 * and React would unmount the screen and lose its state.
 */
const Stack = createStackNavigator();

/**
 * Builds the surroundings that the kit's parts are drawn in, since the app's own root isn't
 * mounted here. The navigator holds a single screen; the toasters come after it as siblings, so
 * they don't depend on which screen was chosen.
 */
export default function Gallery() {
  useEffect(() => {
    // Writes the present state at once, so the store needn't wait for the first change. The
    // function returned by subscribe then ends the listening on unmount.
    reportConnectivity();
    return connectivity.subscribe(reportConnectivity);
  }, []);
  return (
    <AppRoot>
      <LocaleProvider>
        <GestureHandlerRootView style={styles.fill}>
          <View style={styles.fill}>
            <NavigationContainer documentTitle={{ enabled: false }}>
              <Stack.Navigator screenOptions={{ headerShown: false, cardStyle: styles.card }}>
                <Stack.Screen name="Gallery" component={SCREENS[overrideOf('gallery') ?? ''] ?? GalleryScreen} />
              </Stack.Navigator>
            </NavigationContainer>
          </View>
          <OfflineToaster />
          <ToasterProvider />
        </GestureHandlerRootView>
      </LocaleProvider>
    </AppRoot>
  );
}

/**
 * Kept outside the component, so that the sheet gets the same array at each render.
 */
const SNAP_POINTS = [240, 420, '85%'];
const LINES = Array.from({ length: 40 }, (_line, index) => `${index + 1}`);

/**
 * Shows the sections in one scrolling column, with the sheet beside the scroller rather than in
 * it, so that it doesn't move with the content. An opener in OverlaySection picks the sheet's
 * content and opens it; the sheet's callbacks then write its state into the caption, where a test
 * can read it.
 */
function GalleryScreen() {
  const t = useTranslate();
  // Undefined means that no width is chosen, and the column keeps its 100%. A number comes later
  // in the style array and so wins.
  const [width, setWidth] = useState<number>();
  const [sheetContent, setSheetContent] = useState<'text' | 'list'>('text');
  // A string, since it holds either "closed" or the index of a snap point.
  const [sheetState, setSheetState] = useState('closed');
  const sheet = useRef<BottomSheetHandle>(null);
  return (
    <ScreenTemplate background testID="Gallery">
      <ScreenTemplate.Scroll forceSafeArea testID="Gallery_Scroll">
        <View style={[styles.column, width !== undefined && { width }]}>
          <GallerySwitches
            theme={useObservable(galleryTheme)}
            onTheme={galleryTheme.set}
            width={width}
            onWidth={setWidth}
          />
          <Typography type="caption" style={styles.state} testID="Gallery_Sheet">
            {`sheet ${sheetState}`}
          </Typography>
          <OverlaySection
            onOpenSheet={(content) => {
              // The sheet is mounted all the time, so it can be opened through its ref in the same
              // press; the new content follows with the next render.
              setSheetContent(content);
              // On a closed sheet, collapse is the call that opens it here. While the ref is still
              // null, nothing happens.
              sheet.current?.collapse();
            }}
          />
          <ButtonSection />
          <IconSection />
          <ChoiceSection />
          <ListSection />
          <FormSection />
          <PictureSection />
          <FailureSection />
          <TextSection />
        </View>
      </ScreenTemplate.Scroll>
      <BottomSheet
        ref={sheet}
        snapPoints={SNAP_POINTS}
        onSnapPointChange={(index) => setSheetState(String(index))}
        onClose={() => setSheetState('closed')}
        contentContainerStyle={styles.sheet}
      >
        {sheetContent === 'text' ? (
          <Typography type="body1" appTheme="light">
            {t('videoScreen.viewsCountInfo')}
          </Typography>
        ) : (
          <FlatList
            data={LINES}
            renderItem={({ item }) => (
              <Typography type="body1" appTheme="light" style={styles.line}>
                {item}
              </Typography>
            )}
            testID="Gallery_SheetList"
          />
        )}
      </BottomSheet>
    </ScreenTemplate>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  // Else the card grows with its content and the browser scrolls the page instead of the screen.
  card: { height: '100%' },
  column: { alignSelf: 'center', width: '100%' },
  state: { paddingHorizontal: 20 },
  sheet: { padding: 20 },
  line: { padding: 12 },
});
