import { useState } from 'react';
import { type LayoutChangeEvent, StyleSheet, View } from 'react-native';
import { fontStyles } from '@/ui/fontStyles';
import { Typography } from '@/ui/Typography';

/** The bar keeps its height, so its letters grow less than other texts. */
const MAX_SCALE = 1.4;

interface Props {
  readonly color: string;
  readonly children: string;
}

/** A tab's name on one line, whole in every language and width: one that is too long is drawn smaller. */
export function TabLabel({ color, children }: Props) {
  const [room, setRoom] = useState(0);
  const [width, setWidth] = useState(0);
  const scale = room > 0 && width > room ? room / width : 1;
  return (
    <View style={styles.room} onLayout={({ nativeEvent }: LayoutChangeEvent) => setRoom(nativeEvent.layout.width)}>
      <View style={styles.line}>
        <Typography
          maxFontSizeMultiplier={MAX_SCALE}
          color={color}
          onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
          style={[styles.label, { transform: [{ scale }] }]}
          testID="TabLabel"
        >
          {children}
        </Typography>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  room: { width: '98%', height: 18, marginTop: 4, alignItems: 'center', justifyContent: 'center', overflow: 'hidden' },
  // Wider than any name, so that none is measured with a break in it.
  line: { width: 400, alignItems: 'center', pointerEvents: 'none' },
  label: { ...fontStyles.baseStyle, fontSize: 10, lineHeight: 14, fontWeight: '500' },
});
