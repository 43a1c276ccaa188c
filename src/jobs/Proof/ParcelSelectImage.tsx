/*
 * Shows one round tile for a photo and one for a signature, and a button to go on once the proof
 * is complete. State and actions come from useProof; this screen draws what the hook returns and
 * passes presses and typed text back to it. A single proof offers the tiles as alternatives with a
 * separator between them, while a full proof sets them side by side and adds a field for a note.
 */
import { Image, StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { SizeScale } from '#/config/look/SizeScale'
import { wp } from '#/config/look/sizes'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { Clickable } from '#/ui/buttons/Clickable'
import { CustomTextInput } from '#/ui/inputs/CustomTextInput'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { ScrollContainer } from '#/ui/screen/ScrollContainer'
import { useIsTurned } from '#/ui/screen/useIsTurned'
import { textStyle } from '#/ui/textStyle'
import { useProof } from './useProof'

/**
 * base64 is the bare data, since the tile puts the data: prefix before it. With cover a photo
 * fills the tile, with contain a signature is fitted in whole.
 */
type TileProps = { label: string; base64?: string; resizeMode: 'cover' | 'contain'; onPress: () => void }

/**
 * The same value picks border and content: a dashed ring with the label, or a solid ring around
 * the picture. A filled tile can still be pressed, so its action stays within reach.
 */
const Tile = ({ label, base64, resizeMode, onPress }: TileProps) => (
  <Clickable aria-label={label} style={[styles.tile, !!base64 && styles.filled]} onPress={onPress}>
    {base64 ? (
      <Image
        source={{ uri: `data:image/jpeg;base64,${base64}` }}
        aria-label={label}
        resizeMode={resizeMode}
        style={StyleSheet.absoluteFill}
      />
    ) : (
      <Text style={styles.label}>{label}</Text>
    )}
  </Clickable>
)

/** Collects the proof that a parcel or cargo has changed hands. */
export function ParcelSelectImage({ route }: { route: { params: RouteParams['ParcelSelectImage'] } }) {
  // The handlers stay together in act. isComplete decides whether the button exists at all, so
  // onNext cannot be pressed for an incomplete proof.
  const { isSingle, photo, signature, note, isComplete, ...act } = useProof(route.params)
  const isTurned = useIsTurned()
  return (
    // The header has an arrow, as not every phone has a back button.
    <MainContainer header={backHeader(Strings.Uploadrequireddocument, act.giveUp)}>
      <ScrollContainer>
        <View style={styles.content}>
          <View style={isSingle ? [styles.either, isTurned && styles.beside] : styles.both}>
            <Tile
              label={Strings.uploadImage}
              base64={photo?.base64}
              resizeMode="cover"
              onPress={act.pickPhoto}
            />
            {isSingle && (
              <View style={styles.separator}>
                <View style={styles.line} />
                <Text style={styles.or}>Or</Text>
                <View style={styles.line} />
              </View>
            )}
            <Tile
              label={Strings.uploadSignature}
              base64={signature}
              resizeMode="contain"
              onPress={act.askSignature}
            />
          </View>
          {!isSingle && (
            <CustomTextInput
              multiline
              label={Strings.parcelNote}
              value={note}
              autoCapitalize="sentences"
              onChangeText={act.onChangeNote}
            />
          )}
        </View>
      </ScrollContainer>
      {isComplete && <Button title={Strings.btnNext} style={styles.next} onPress={act.onNext} />}
    </MainContainer>
  )
}

/**
 * Width and height are equal and the radius is half of them, which makes the tile a circle.
 */
const SIDE = wp(42)

/**
 * In the style list beside comes after either, so its row wins over the default column. The
 * separator stretches because either centres its children, and in a column its lines would
 * otherwise have no width to grow into.
 */
const styles = StyleSheet.create({
  content: { padding: SizeScale.size16, paddingTop: SizeScale.size32, gap: SizeScale.size24 },
  either: { alignItems: 'center', gap: SizeScale.size32 },
  beside: { flexDirection: 'row', justifyContent: 'center' },
  both: { flexDirection: 'row', justifyContent: 'space-between' },
  tile: {
    width: SIDE,
    height: SIDE,
    alignItems: 'center',
    justifyContent: 'center',
    padding: SizeScale.size16,
    borderWidth: 2,
    borderStyle: 'dashed',
    borderColor: Colors.PrimaryColor700,
    borderRadius: SIDE / 2,
    overflow: 'hidden',
  },
  filled: { borderStyle: 'solid' },
  label: { ...textStyle('semibold', 18, Colors.PrimaryColor700), textAlign: 'center' },
  separator: { alignSelf: 'stretch', flexDirection: 'row', alignItems: 'center', gap: SizeScale.size12 },
  line: { flex: 1, height: 1, backgroundColor: Colors.BlackColor300 },
  or: textStyle('medium', 16, Colors.BlackColor700),
  next: { margin: SizeScale.size16 },
})
