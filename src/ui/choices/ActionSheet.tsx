/*
 * Builds a list of choices as the content of the shared bottom dialog. Each row closes that dialog
 * itself and then runs its action, so callers pass plain callbacks and need not close anything.
 * Nothing is returned, and cancelling is not reported to the caller.
 */
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { SizeScale } from '#/config/look/SizeScale'
import { hp } from '#/config/look/sizes'
import { Strings } from '#/strings/Strings'
import { BottomAlertDialog } from '#/ui/dialogs/BottomAlertDialog'
import { moreBeneath } from '#/ui/screen/moreBeneath'
import { textStyle } from '#/ui/textStyle'

/**
 * An entry without `onPress` is the cancel row. Callers must give one for each of theirs, as
 * `showActionSheet` requires both fields.
 */
type Entry = { title: string; onPress?: () => void }

function Row({ title, onPress }: Entry) {
  const choose = () => {
    // Closing comes first, so that a dialog which the action opens is not closed again by this
    // call.
    BottomAlertDialog.hide()
    onPress?.()
  }
  return (
    <Pressable
      role="button"
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
      onPress={choose}
    >
      <Text style={onPress ? styles.entry : styles.cancel}>{title}</Text>
    </Pressable>
  )
}

/**
 * Shows a list of actions at the bottom of the screen, with "Cancel" as the last entry. A touch chooses an entry and
 * closes the list.
 */
export function showActionSheet(title: string, entries: readonly Required<Entry>[], advice?: string): void {
  // The cancel row lies outside the scrolling part, so it stays in view however long the list is.
  BottomAlertDialog.show({
    title,
    cancelable: true,
    extraView: (
      <View style={styles.sheet}>
        <Text role="heading" style={styles.title}>
          {title}
        </Text>
        {!!advice && <Text style={styles.advice}>{advice}</Text>}
        <ScrollView style={moreBeneath}>
          {entries.map((entry, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: titles may repeat, and the list never changes
            <Row key={index} {...entry} />
          ))}
        </ScrollView>
        <Row title={Strings.btnCANCEL} />
      </View>
    ),
  })
}

/**
 * The sheet may shrink and has a greatest height, which makes a long list scroll. The line above
 * each row also parts the first one from the heading and the last one from the list.
 */
const styles = StyleSheet.create({
  sheet: { flexShrink: 1, alignSelf: 'stretch', maxHeight: hp(70) },
  title: { padding: SizeScale.size24, paddingBottom: SizeScale.size16, ...textStyle('semibold', 20) },
  advice: {
    paddingHorizontal: SizeScale.size24,
    paddingBottom: SizeScale.size24,
    ...textStyle('regular', 16, Colors.BlackColor700),
  },
  row: {
    paddingHorizontal: SizeScale.size24,
    paddingVertical: SizeScale.size16,
    borderTopWidth: 1,
    borderTopColor: Colors.BlackColor200,
  },
  pressed: { backgroundColor: Colors.BlackColor200 },
  entry: textStyle('regular', 17),
  cancel: textStyle('semibold', 17, Colors.BlackColor600),
})
