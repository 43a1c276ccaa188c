/*
 * Hands `onRead` straight to the scanner view, so telling a token from other text and ignoring
 * repeated reads is left to the caller. The scanner that the view passes to `onOpen` is kept in
 * state, and an effect sets its torch from the switch. A failure replaces the picture and the
 * switch with a notice, which stays until the component is mounted anew.
 */
import { useEffect, useState } from 'react'
import { Image, Pressable, StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { QrScannerView } from '#/platform/QrScannerView'
import type { Scanner } from '#/platform/qrScanner'
import { Strings } from '#/strings/Strings'
import { textStyle } from '#/ui/textStyle'

/** The picture of the camera, with a button for the torch. If there is no camera, a text says so. */
export function QrCamera({ onRead }: { onRead: (text: string) => void }) {
  const [scanner, setScanner] = useState<Scanner>()
  const [hasFailed, setHasFailed] = useState(false)
  const [flashModeValue, setFlashModeValue] = useState(false)

  // Runs when the scanner arrives as well as after each press, so a torch switched on before the
  // camera has opened is lit once it opens.
  useEffect(() => scanner?.setTorch(flashModeValue), [scanner, flashModeValue])

  // This return must stay below the hooks, because React needs the same hooks in the same order on
  // each render.
  if (hasFailed) {
    return (
      <View style={styles.panel}>
        <Text style={styles.notice}>{Strings.camera_unavailable}</Text>
      </View>
    )
  }
  return (
    <View style={styles.panel}>
      <QrScannerView onCode={onRead} onOpen={setScanner} onFailure={() => setHasFailed(true)} />
      <Image source={Images.ic_ScanWhiteImg} />
      <Pressable
        role="switch"
        aria-label={Strings.flash_light}
        aria-checked={flashModeValue}
        style={[styles.flash, flashModeValue && styles.lit]}
        onPress={() => setFlashModeValue(!flashModeValue)}
      >
        <Image source={Images.ic_Flash} />
      </Pressable>
    </View>
  )
}

const styles = StyleSheet.create({
  panel: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
    backgroundColor: Colors.Defaultblack,
  },
  notice: { ...textStyle('medium', 17, Colors.Defaultwhite), padding: 32, textAlign: 'center' },
  flash: {
    position: 'absolute',
    top: 16,
    end: 16,
    padding: 12,
    borderRadius: 24,
    backgroundColor: '#00000099',
  },
  lit: { backgroundColor: Colors.PrimaryColor700 },
})
