/*
 * Offers to move the work to this page when another page of the application has it. The words are
 * loaded as the page opens; a press on the button takes over the work and then restarts the
 * application.
 */
import { useEffect, useReducer, useState } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { speakAsNoted } from '#/core/language'
import { restartApp } from '#/platform/application'
import { takeOverWork } from '#/platform/pageLock'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { textStyle } from '#/ui/textStyle'

/** All that a page shows while another page of the application works. */
export function OpenElsewhere() {
  const [isTakingOver, setTakingOver] = useState(false)
  // Strings is no React state, so the page must be told to draw again once the words have been
  // loaded.
  const [, drawAgain] = useReducer(count => count + 1, 0)
  useEffect(() => {
    speakAsNoted().then(drawAgain, error => console.log('The words stay in English', error))
  }, [])

  function takeOver(): void {
    // Nothing here sets this back: the button stays in its loading state until the restart, which
    // waits for the takeover to succeed.
    setTakingOver(true)
    takeOverWork().then(restartApp)
  }

  return (
    <View style={styles.page}>
      <Text role="heading" style={styles.title}>
        {Strings.open_elsewhere_title}
      </Text>
      <Text style={styles.message}>{Strings.open_elsewhere_msg}</Text>
      <Button title={Strings.use_here} loading={isTakingOver} onPress={takeOver} />
    </View>
  )
}

const styles = StyleSheet.create({
  page: { flex: 1, justifyContent: 'center', gap: 16, padding: 24, backgroundColor: Colors.Defaultwhite },
  title: { ...textStyle('medium', 20), textAlign: 'center' },
  message: { ...textStyle('regular', 16), textAlign: 'center', marginBottom: 8 },
})
