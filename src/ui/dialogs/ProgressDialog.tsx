import { useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Strings } from '#/strings/Strings'
import { Spinner } from '#/ui/Spinner'
import { appWide, type InstanceRef, useInstance } from './appWide'
import { Popup } from './Popup'

/** Blocks the screen while something is awaited. It keeps no count: the first `hide` takes it away. */
export const ProgressDialog = appWide(function ProgressDialog({ onRef }: InstanceRef<[]>) {
  const [visible, setVisible] = useState(false)
  useInstance(() => ({ showDialog: () => setVisible(true), hideDialog: () => setVisible(false) }), onRef)
  return (
    <Popup visible={visible} label={Strings.loading}>
      <View style={styles.circle}>
        <Spinner size="large" color={Colors.PrimaryColor500} />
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
})
