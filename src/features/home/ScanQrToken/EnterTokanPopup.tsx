/*
 * Lays out a centred card with a heading, a number field and a row of two buttons. The text typed
 * is kept in the component's own state, apart from the store, and the buttons act on navigation
 * alone.
 */
import { useState } from 'react'
import { Image, StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { NavigationService } from '#/core/navigation/NavigationService'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { CustomTextInput } from '#/ui/inputs/CustomTextInput'
import { textStyle } from '#/ui/textStyle'

/** The layout of a card that asks for a token. Nothing opens it, because tokens are booked on the scanner's screen. */
export function EnterTokanPopup() {
  // The field is controlled: each change goes through setToken and comes back as its value. The
  // state belongs to the mounted card, so a newly mounted one starts empty.
  const [token, setToken] = useState('')
  return (
    <View style={styles.backdrop}>
      <View style={styles.card}>
        <View style={styles.row}>
          <Text role="heading" style={styles.title}>
            {Strings.AddTocken}
          </Text>
          <Image source={Images.ic_InfoTokenBlueIcon} />
        </View>
        <CustomTextInput label={Strings.EnterNo} value={token} onChangeText={setToken} />
        <View style={styles.row}>
          <Button
            bordered
            title={Strings.btnCANCEL}
            style={styles.button}
            onPress={NavigationService.goBack}
          />
          <Button title={Strings.btndone} style={styles.button} onPress={NavigationService.goBack} />
        </View>
      </View>
    </View>
  )
}

/**
 * `row` serves both the heading and the buttons, and `flex: 1` does the rest. The title takes the
 * free width and pushes the icon to the far edge, while the two buttons, with equal shares, each
 * get half of what the gap leaves.
 */
const styles = StyleSheet.create({
  backdrop: {
    flex: 1,
    justifyContent: 'center',
    padding: SizeScale.size20,
    backgroundColor: Colors.Blacktransparent50,
  },
  card: {
    gap: SizeScale.size16,
    padding: SizeScale.size20,
    borderRadius: SizeScale.size8,
    backgroundColor: Colors.Defaultwhite,
  },
  row: { flexDirection: 'row', alignItems: 'center', gap: SizeScale.size12 },
  title: { ...textStyle('medium', 20), flex: 1 },
  button: { flex: 1 },
})
