import { type ReactNode, useState } from 'react'
import { Image, ScrollView, StyleSheet, useWindowDimensions, View, type ViewStyle } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { Clickable } from '#/ui/buttons/Clickable'
import { Covered } from '#/ui/screen/Covered'
import { moreBeneath } from '#/ui/screen/moreBeneath'
import { useIsTurned } from '#/ui/screen/useIsTurned'

type Props = {
  isOpen: boolean
  onToggle: () => void
  /** The milliseconds that the details would take to unfold by `FULL` units. */
  duration: number
  /** What stands on the strip that folds and unfolds the details. */
  summary: ReactNode
  /** Floats above the panel, so that nothing moves when it appears or disappears. */
  counter?: ReactNode
  details: ReactNode
  /** What is always visible, whether the details are folded or not. */
  children: ReactNode
}

/** The foot of an on-trip screen. Its details unfold over the map, which keeps its size and so does not flicker. */
export function FoldingPanel({ isOpen, onToggle, duration, summary, counter, details, children }: Props) {
  const [height, setHeight] = useState<number>()
  const { height: ofScreen } = useWindowDimensions()
  const isTurned = useIsTurned()
  // On a small screen the customer and the main button take most of the height, and the details need room, too.
  const least = isTurned ? ofScreen : Math.min((height ?? 0) + LEAST_DETAILS, ofScreen)
  const highest = Math.max(Math.min(0.8 * ofScreen, ofScreen - ABOVE), least)
  const isCounterShown = !isOpen || highest <= ofScreen - ABOVE
  // `maxHeight` begins to shrink at the height that the details have on the screen. If it were greater, the main button
  // would stand still at first, and then slip away from under the driver's finger.
  const room = highest - (height ?? 0)
  const unfolding = { maxHeight: isOpen ? room : 0, transitionDuration: `${(duration * room) / FULL}ms` }
  return (
    <View style={{ height }}>
      <View style={[styles.panel, height !== undefined && [styles.docked, { maxHeight: highest }]]}>
        {counter && isCounterShown && <View style={styles.counter}>{counter}</View>}
        <View onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}>
          <Clickable aria-expanded={isOpen} style={styles.strip} onPress={onToggle}>
            <Image source={isOpen ? Images.ic_UpBlackArrowIcon : Images.ic_DownBlackArrowIcon} />
            <View style={styles.summary}>{summary}</View>
            <Image source={Images.ic_MoreBlackIcon} />
          </Clickable>
          <View style={styles.line} />
          {children}
        </View>
        <Covered isCovered={!isOpen} style={[styles.details, unfolding as ViewStyle]}>
          <ScrollView style={moreBeneath} contentContainerStyle={styles.content}>
            {details}
          </ScrollView>
        </Covered>
      </View>
    </View>
  )
}

const FULL = 1000

const LEAST_DETAILS = 120

/** The height of the header, with an address of two lines, and of the counter between it and the panel. */
const ABOVE = 160

const styles = StyleSheet.create({
  panel: { backgroundColor: Colors.Defaultwhite, boxShadow: '0 -2px 8px rgba(0, 0, 0, 0.16)' },
  docked: { position: 'absolute', bottom: 0, start: 0, end: 0 },
  strip: {
    minHeight: 52,
    flexDirection: 'row',
    alignItems: 'center',
    gap: SizeScale.size8,
    paddingHorizontal: SizeScale.size16,
  },
  summary: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: SizeScale.size12 },
  line: { height: 1, backgroundColor: Colors.BlackColor200 },
  counter: { position: 'absolute', bottom: '100%', alignSelf: 'center', marginBottom: 16 },
  details: {
    flexShrink: 1,
    overflow: 'hidden',
    transitionProperty: 'max-height',
    transitionTimingFunction: 'linear',
  } as ViewStyle,
  content: { gap: SizeScale.size16, padding: SizeScale.size16 },
})
