/*
 * Draws the layer button and, while `showLayers` is true, a card with a checkbox for each layer.
 * The component keeps no state: a press goes to the parent through `toggleLayers` or
 * `toggleLayer`, and the change comes back in the props.
 */
import { Image, StyleSheet, Text, View } from 'react-native'
import type { MapLayerOption } from '#/config/edition/defaultEdition'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { Clickable } from '#/ui/buttons/Clickable'
import { MapButton } from '#/ui/buttons/MapButton'
import { useIsLow } from '#/ui/screen/useIsTurned'
import { textStyle } from '#/ui/textStyle'
import { layerColors } from './mapLayers'

type Props = {
  /**
   * Each `type` may occur only once, because it is the key of a row and all that `toggleLayer`
   * gets to tell the layers apart.
   */
  layers: readonly MapLayerOption[]
  showLayers: boolean
  toggleLayers: () => void
  toggleLayer: (type: MapLayerOption['type']) => void
}

/** A button that opens a card, on which the driver switches the layers of the map on and off. */
export function LayerControl({ layers, showLayers, toggleLayers, toggleLayer }: Props) {
  // The button sits at start 16 and bottom 84. On a low screen the card goes to its side, at start
  // 80; otherwise it goes above, at bottom 147. The hook has to run before the early return below,
  // since React needs the same hooks at each render.
  const place = useIsLow() ? { start: 80, bottom: 16 } : { start: 16, bottom: 147 }
  if (layers.length === 0) return null
  return (
    <>
      {showLayers && (
        <View style={[styles.card, place]}>
          {layers.map(({ type, title, active }) => (
            <Clickable
              key={type}
              checkInternet
              role="checkbox"
              aria-checked={active}
              onDoublePressDelay={50}
              style={styles.row}
              onPress={() => toggleLayer(type)}
            >
              <Image
                source={active ? Images.ic_CheckBoxSelectedIcon : Images.ic_CheckBoxUnSelectedIcon}
                style={{ tintColor: active ? layerColors[type].stroke : Colors.editTextHintColor }}
              />
              <Text style={styles.title}>{title}</Text>
            </Clickable>
          ))}
        </View>
      )}
      <MapButton
        label="Layers"
        aria-expanded={showLayers}
        icon={showLayers ? Images.ic_CloseRedIcon : Images.ic_Layers}
        style={styles.button}
        checkInternet
        onPress={toggleLayers}
      />
    </>
  )
}

/**
 * `start` instead of `left` lets button and card change sides in right-to-left layouts. The card
 * has no offsets here, because they come from `place`.
 */
const styles = StyleSheet.create({
  button: { start: 16, bottom: 84 },
  card: {
    position: 'absolute',
    paddingVertical: SizeScale.size4,
    borderRadius: SizeScale.size12,
    backgroundColor: Colors.Defaultwhite,
  },
  row: {
    minHeight: 48,
    flexDirection: 'row',
    alignItems: 'center',
    gap: SizeScale.size12,
    paddingHorizontal: SizeScale.size16,
  },
  title: textStyle('medium', 16),
})
