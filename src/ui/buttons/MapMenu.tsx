/*
 * Offers several actions behind one map button, in one of two ways. With enough height, a press
 * unfolds a list above the button, and the button turns into a close button. On a low map the same
 * entries go to an action sheet, and the local state stays untouched.
 */
import { useState } from 'react'
import { Image, type ImageSourcePropType, StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { showActionSheet } from '#/ui/choices/ActionSheet'
import { useIsLow } from '#/ui/screen/useIsTurned'
import { textStyle } from '#/ui/textStyle'
import { Clickable } from './Clickable'
import { MapButton } from './MapButton'

/**
 * The label is also the React key of the entry, so labels within one menu must differ.
 */
export type MapMenuEntry = { label: string; icon: ImageSourcePropType; onPress: () => void }

type Props = Omit<MapMenuEntry, 'onPress'> & {
  entries: readonly MapMenuEntry[]
  /** The distance of the button from the map's lower corner. */
  end?: number
  /**
   * The list stands 64 above this. With 16 the button, 55 high, ends at 71 and the list begins at
   * 80, which leaves a gap of 9.
   */
  bottom: number
  /** The background of all icons; white if absent. */
  color?: string
}

/** A button on the map that opens a small menu. */
export function MapMenu({
  label,
  icon,
  entries,
  end = 16,
  bottom,
  color: backgroundColor = Colors.Defaultwhite,
}: Props) {
  const [isUnfolded, setIsUnfolded] = useState(false)
  const isLow = useIsLow()
  // Derived and not stored: if the map becomes low while the list is open, the list disappears,
  // and it comes back once there is height again.
  const isOpen = isUnfolded && !isLow
  // On a low map there is no room for all entries, so they open in a sheet.
  const openSheet = () =>
    showActionSheet(
      label,
      entries.map(entry => ({ title: entry.label, onPress: entry.onPress })),
    )
  return (
    <>
      {isOpen && (
        <View style={[styles.entries, { end, bottom: bottom + 64 }]}>
          {entries.map(entry => (
            <Clickable
              key={entry.label}
              style={styles.entry}
              onPress={() => {
                // This only schedules a redraw, so the entry's own action still runs within the
                // same press.
                setIsUnfolded(false)
                entry.onPress()
              }}
            >
              <Text style={styles.label}>{entry.label}</Text>
              <View style={[styles.disc, { backgroundColor }]}>
                <Image source={entry.icon} style={styles.icon} />
              </View>
            </Clickable>
          ))}
        </View>
      )}
      <MapButton
        label={label}
        aria-expanded={isLow ? undefined : isOpen}
        icon={isOpen ? Images.ic_CloseWhiteIcon : icon}
        style={{ end, bottom, backgroundColor: isOpen ? Colors.PrimaryColor700 : backgroundColor }}
        onPress={isLow ? openSheet : () => setIsUnfolded(!isOpen)}
      />
    </>
  )
}

/**
 * The numbers fit together. A disc is 24 plus twice 8, so 40 wide, and its radius of 20 makes it a
 * circle. With the padding of 8 its centre lies 28 from the edge, almost exactly above the centre
 * of the 55 wide button.
 */
const styles = StyleSheet.create({
  entries: { position: 'absolute', gap: SizeScale.size8 },
  entry: {
    minHeight: 52,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'flex-end',
    gap: SizeScale.size8,
    paddingStart: SizeScale.size16,
    paddingEnd: SizeScale.size8,
    borderRadius: 26,
    backgroundColor: Colors.Defaultwhite,
    boxShadow: '0 2px 6px rgba(0, 0, 0, 0.25)',
  },
  label: textStyle('semibold', 17),
  disc: { padding: 8, borderRadius: 20 },
  icon: { width: 24, height: 24 },
})
