import { useState } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { SizeScale } from '#/config/look/SizeScale'
import { wp } from '#/config/look/sizes'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { Spinner } from '#/ui/Spinner'
import { textStyle } from '#/ui/textStyle'
import { appWide, type InstanceRef, useInstance } from './appWide'
import { Popup } from './Popup'

/** What the driver is told of something that takes long, and what he can do about it. */
type Progress = { message: string; buttons: { title: string; onPress: () => void }[] }

/**
 * Blocks the screen while something is awaited. It keeps no count: the first `hide` takes it away. Shown again, it says
 * what it is then given.
 */
export const ProgressDialog = appWide(function ProgressDialog({ onRef }: InstanceRef<[progress?: Progress]>) {
  const [visible, setVisible] = useState(false)
  const [progress, setProgress] = useState<Progress>()
  useInstance<[progress?: Progress]>(
    () => ({
      showDialog(now) {
        setVisible(true)
        setProgress(now)
      },
      hideDialog: () => setVisible(false),
    }),
    onRef,
  )
  return (
    <Popup visible={visible} label={Strings.loading}>
      <View style={progress ? styles.box : styles.circle}>
        <Spinner size="large" color={Colors.PrimaryColor500} />
        {progress && <Text style={styles.message}>{progress.message}</Text>}
        {progress?.buttons.map(button => (
          <Button key={button.title} bordered style={styles.button} {...button} />
        ))}
      </View>
    </Popup>
  )
})

const styles = StyleSheet.create({
  circle: {
    width: 80,
    height: 80,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 40,
    backgroundColor: Colors.Defaultwhite,
  },
  box: {
    width: wp(80),
    gap: SizeScale.size16,
    padding: SizeScale.size24,
    borderRadius: SizeScale.size12,
    backgroundColor: Colors.Defaultwhite,
  },
  message: { ...textStyle('medium', 17), textAlign: 'center' },
  button: { alignSelf: 'stretch' },
})
