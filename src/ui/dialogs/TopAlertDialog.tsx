// Others know this by its name: keep it, but build nothing on it.

import { StatusBar, StyleSheet, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { wp } from '#/config/look/sizes'
import { appWide } from './appWide'
import { Popup } from './Popup'
import { type DialogProps, useDialog } from './useDialog'

/** Slides down from the top edge with the content that its host gave it. */
export const TopAlertDialog = appWide(function TopAlertDialog(props: DialogProps) {
  const { visible, touchOutside } = useDialog(props, { keepsContent: true })
  return (
    <Popup
      edge="top"
      visible={visible}
      label={props.title}
      onTouchOutside={touchOutside}
      onDismiss={props.onDismiss}
    >
      <View style={styles.band}>{props.children}</View>
    </Popup>
  )
})

const styles = StyleSheet.create({
  band: {
    width: wp(100),
    paddingTop: StatusBar.currentHeight ?? 0,
    backgroundColor: Colors.Defaultwhite,
  },
})
