import { Image, StyleSheet, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { Clickable } from '#/ui/buttons/Clickable'
import { Spinner } from '#/ui/Spinner'

/** What the driver has answered, or what was answered for him when his time ran out. */
export type Answer = 'accepted' | 'refused'

type Props = {
  isAssigned: boolean
  answer: Answer | undefined
  /** The text of the main button, if it is not that of a request. */
  title?: string
  onReject: () => void
  onAccept: () => void
}

/** The buttons are as high as a thumb is wide, because the driver presses them at the wheel. */
export const AnswerButtons = ({ isAssigned, answer, title, onReject, onAccept }: Props) => (
  <View style={styles.row}>
    {!isAssigned && (
      <Clickable
        aria-label="Reject"
        disabled={!!answer}
        style={[styles.reject, !!answer && styles.dead]}
        onPress={onReject}
      >
        {answer === 'refused' ? (
          <Spinner color={Colors.RedColor700} />
        ) : (
          <Image source={Images.ic_CloseRedIcon} style={styles.cross} />
        )}
      </Clickable>
    )}
    <Button
      title={title ?? (isAssigned ? Strings.btnOkay : Strings.btnACCEPT)}
      showProgress={answer === 'accepted'}
      disabled={answer === 'refused'}
      style={styles.accept}
      buttonTextStyle={styles.acceptText}
      onPress={onAccept}
    />
  </View>
)

const height = SizeScale.size72

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: SizeScale.size12 },
  reject: {
    width: SizeScale.size96,
    height,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 2,
    borderColor: Colors.RedColor700,
  },
  dead: { opacity: 0.5 },
  cross: { width: SizeScale.size32, height: SizeScale.size32 },
  accept: { flex: 1, height },
  acceptText: { fontFamily: Fonts.name.bold, fontSize: Fonts.size._24px },
})
