import type { ReactNode } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { SizeScale } from '#/config/look/SizeScale'
import type { DocumentType } from '#/net/clients/RegistrationRecords'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { Clickable } from '#/ui/buttons/Clickable'
import { AlertDialog } from '#/ui/dialogs/AlertDialog'
import { textStyle } from '#/ui/textStyle'

type Props = {
  type: Partial<DocumentType>
  /** A number, which is drawn in a circle, or a picture of the document's state. */
  badge: ReactNode
  hasPhoto: boolean
  /** A remark in red, such as that the photo is not sent yet. */
  note?: string
  /** Without it the row has no button. */
  onPick?: () => void
  /** Drawn before the button. */
  children?: ReactNode
}

/** One document that the company wants, with the button that picks its photo. */
export function DocumentRow({ type, badge, hasPhoto, note, onPick, children }: Props) {
  const { document_type_title: title, document_type_description: message } = type
  const explain = () =>
    AlertDialog.show({
      title,
      message,
      cancelable: true,
      positiveButton: { title: Strings.Dismiss, onPress: AlertDialog.hide },
    })

  return (
    <View role="group" aria-label={title} style={styles.row}>
      {typeof badge === 'number' ? (
        <View style={styles.circle}>
          <Text style={styles.number}>{badge}</Text>
        </View>
      ) : (
        badge
      )}
      <View style={styles.texts}>
        <Text style={styles.title}>{title}</Text>
        {note && <Text style={styles.note}>{note}</Text>}
        {!!message && (
          <Clickable style={styles.more} onPress={explain}>
            <Text style={styles.link}>{Strings.Knowmore}</Text>
          </Clickable>
        )}
      </View>
      {children}
      {onPick && (
        <Button
          bordered
          title={hasPhoto ? Strings.edit : Strings.btnUpload}
          style={styles.button}
          onPress={onPick}
        />
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: SizeScale.size12,
    paddingBottom: SizeScale.size16,
    borderBottomWidth: 1,
    borderBottomColor: Colors.BlackColor200,
  },
  circle: {
    width: SizeScale.size32,
    height: SizeScale.size32,
    borderRadius: SizeScale.size16,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Colors.BlackColor200,
  },
  number: textStyle('medium', 15),
  texts: { flex: 1 },
  title: textStyle('medium', 17),
  note: textStyle('medium', 15, Colors.RedColor800),
  // The touchable area is taller than the line of text.
  more: { alignSelf: 'flex-start', paddingVertical: SizeScale.size12, marginVertical: -SizeScale.size8 },
  link: textStyle('regular', 15, Colors.SecondaryColor700),
  button: { minWidth: 104 },
})
