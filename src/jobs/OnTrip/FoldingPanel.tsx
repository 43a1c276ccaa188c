import { type ReactNode, useState } from 'react'
import { Image, ScrollView, StyleSheet, View, type ViewStyle } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { hp } from '#/config/look/sizes'
import { Clickable } from '#/ui/buttons/Clickable'
import { Covered } from '#/ui/screen/Covered'

type Props = {
  isOpen: boolean
  onToggle: () => void
  /** Milliseconds from one state to the other. */
  duration: number
  /** What the strip says. */
  summary: ReactNode
  /** Stands on the line beneath the strip. */
  counter?: ReactNode
  details: ReactNode
  /** Always in reach. */
  children: ReactNode
}

/** The foot of an on-trip screen. Its details unfold over the map, which keeps its size and so does not flicker. */
export function FoldingPanel({ isOpen, onToggle, duration, summary, counter, details, children }: Props) {
  const [height, setHeight] = useState<number>()
  const unfolding = { maxHeight: isOpen ? 1000 : 0, transitionDuration: `${duration}ms` }
  return (
    <View style={{ height }}>
      <View style={[styles.panel, height !== undefined && styles.docked]}>
        <View onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}>
          <Clickable
            aria-expanded={isOpen}
            style={[styles.strip, !!counter && styles.aboveCounter]}
            onPress={onToggle}
          >
            <Image source={isOpen ? Images.ic_UpBlackArrowIcon : Images.ic_DownBlackArrowIcon} />
            <View style={styles.summary}>{summary}</View>
            <Image source={Images.ic_MoreBlackIcon} />
          </Clickable>
          <View style={styles.line}>{counter}</View>
          <View style={!!counter && styles.belowCounter}>{children}</View>
        </View>
        <Covered isCovered={!isOpen} style={[styles.details, unfolding as ViewStyle]}>
          <ScrollView contentContainerStyle={styles.content}>{details}</ScrollView>
        </Covered>
      </View>
    </View>
  )
}

/** Half of the counter's height. */
const HALF_COUNTER = 22

const styles = StyleSheet.create({
  panel: { backgroundColor: Colors.Defaultwhite, boxShadow: '0 -2px 8px rgba(0, 0, 0, 0.16)' },
  docked: { position: 'absolute', bottom: 0, start: 0, end: 0, maxHeight: hp(80) },
  strip: {
    minHeight: 52,
    flexDirection: 'row',
    alignItems: 'center',
    gap: SizeScale.size12,
    paddingHorizontal: SizeScale.size16,
  },
  aboveCounter: { paddingTop: 12, paddingBottom: HALF_COUNTER + 8 },
  belowCounter: { paddingTop: HALF_COUNTER },
  summary: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: SizeScale.size16 },
  line: {
    zIndex: 1,
    height: 1,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Colors.BlackColor200,
  },
  details: {
    flexShrink: 1,
    overflow: 'hidden',
    transitionProperty: 'max-height',
    transitionTimingFunction: 'linear',
  } as ViewStyle,
  content: { gap: SizeScale.size16, padding: SizeScale.size16 },
})
