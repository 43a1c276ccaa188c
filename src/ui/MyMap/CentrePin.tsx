/*
 * Lays a pin over the middle of the map as an ordinary view, not as a marker, so it stays still
 * while the map moves beneath. `CentrePin` places the box, and `Pin` chooses between a notice, a
 * picture and a picture with a text.
 */
import { Image, type ImageURISource, StyleSheet, Text, View, type ViewStyle } from 'react-native'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import { Images } from '#/config/look/Images'
import { Strings } from '#/strings/Strings'
import { allEdges, type Edges } from './createMapRef'

/**
 * `ViewStyle` does not know these browser properties, hence the cast. No repeat count is given, so
 * an animation runs once.
 */
const play = (milliseconds: number, frames: Record<string, { transform: string }>) =>
  ({ animationDuration: `${milliseconds}ms`, animationKeyframes: frames }) as ViewStyle

const growing = (milliseconds: number) =>
  play(milliseconds, { from: { transform: 'scale(0.3)' }, to: { transform: 'none' } })

/**
 * The two ends of the notice's shaking. In 500 ms, each swing from one to the other takes 100 ms.
 */
const aside = { transform: 'translateX(10px)' }
const otherSide = { transform: 'translateX(-10px)' }

type Props = {
  pinIcon?: ImageURISource
  textPin?: boolean
  textForPin?: string
  /** False or 0 shows a notice that there is no service at this place. */
  inRegion?: boolean | 0
  padding?: Edges
}

function Pin({ pinIcon = Images.ic_pick_up_marker, textPin, textForPin, inRegion }: Props) {
  // Undefined must not count as outside, so `!inRegion` would be wrong here: it would replace the
  // pin whenever the prop is absent.
  if (inRegion === false || inRegion === 0) {
    return (
      <View style={[styles.notice, styles.shaking]}>
        <Text style={styles.noticeText}>{`${EditionConfig.appDisplayName} not appear here`}</Text>
      </View>
    )
  }
  if (!textPin) return <Image source={pinIcon} style={styles.pin} />
  // The two animations multiply: if both start together, the text begins at 0.3 × 0.3 = 0.09 of
  // its size.
  return (
    <View style={[styles.textPin, growing(500)]}>
      <Image source={Images.ic_PickUpGreenIcon} style={styles.textPinPicture} />
      {!!textForPin && (
        <View style={[styles.texts, growing(400)]}>
          <Text style={styles.text}>{textForPin}</Text>
          <Text style={styles.text}>{Strings.mins}</Text>
        </View>
      )}
    </View>
  )
}

/** A pin in the middle of the map. The driver chooses a place by moving the map under it. */
export const CentrePin = ({ padding, ...pin }: Props) => {
  // The box leaves out the covered edges: with 200 covered at the bottom, the pin sits 100 higher.
  // The map needs the same padding, or the pin points beside its centre.
  const { top, bottom, left, right } = allEdges(padding)
  // Touches pass through to the map, so a drag can begin on the pin too.
  return (
    <View pointerEvents="none" style={[styles.middle, { top, bottom, left, right }]}>
      <Pin {...pin} />
    </View>
  )
}

const PIN = 50
const TEXT_PIN = { width: 55, height: 73 }

const styles = StyleSheet.create({
  middle: { position: 'absolute', alignItems: 'center', justifyContent: 'center' },
  // With a margin as high as the pin, its lower end points exactly at the middle.
  pin: { width: PIN, height: PIN, marginBottom: PIN },
  textPin: { ...TEXT_PIN, marginBottom: TEXT_PIN.height },
  textPinPicture: TEXT_PIN,
  texts: { position: 'absolute', top: 8, start: 0, end: 0, alignItems: 'center' },
  text: { color: Colors.Defaultblack, fontFamily: Fonts.name.regular, fontSize: 8 },
  notice: { padding: 10, borderRadius: 8, backgroundColor: Colors.PrimaryColor700 },
  noticeText: {
    color: Colors.Whitetransparent84,
    fontFamily: Fonts.name.regular,
    fontSize: Fonts.size._12px,
    textAlign: 'center',
  },
  shaking: play(500, { '20%': aside, '40%': otherSide, '60%': aside, '80%': otherSide }),
})
