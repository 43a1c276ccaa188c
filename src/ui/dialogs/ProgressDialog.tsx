import { useEffect, useState } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { SizeScale } from '#/config/look/SizeScale'
import { wp } from '#/config/look/sizes'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { Spinner } from '#/ui/Spinner'
import { textStyle } from '#/ui/textStyle'
import { appWide, type InstanceRef, useInstance } from './appWide'
import { type Cover, createLayer, rememberAsker } from './createLayer'
import { Popup } from './Popup'

/** For something that takes long: a message for the driver, and buttons for what he can do. */
type Progress = Cover & { message?: string; buttons?: { title: string; onPress: () => void }[] }

/**
 * A spinner that blocks the screen while the screen waits for something. One `hide` removes it, however often `show`
 * was called. If `show` is called again, the new message replaces the old one.
 */
export const ProgressDialog = appWide(function ProgressDialog({ onRef }: InstanceRef<[progress?: Progress]>) {
  const [{ visible, progress }, setShown] = useState<{ visible: boolean; progress?: Progress }>({
    visible: false,
  })
  const [layer] = useState(() =>
    createLayer<Progress>(
      next => setShown(({ progress: last }) => ({ visible: !!next, progress: next ?? last })),
      () => true,
    ),
  )
  useEffect(() => layer.follow(), [layer])
  useInstance<[progress?: Progress]>(
    () => ({
      showDialog(now = {}) {
        const forAsker = rememberAsker()
        layer.lay(now)
        return () => forAsker(layer.hideOwn)
      },
      hideDialog: layer.hideOwn,
    }),
    onRef,
  )
  const { message, buttons } = progress ?? {}
  return (
    <Popup visible={visible} label={Strings.loading}>
      <View style={message ? styles.box : styles.circle}>
        <Spinner size="large" color={Colors.PrimaryColor500} />
        {message && <Text style={styles.message}>{message}</Text>}
        {buttons?.map(button => (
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
