// Nothing here uses this. Others may know it by this name, so keep it, but do not build on it.

import { StatusBar, StyleSheet, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { wp } from '#/config/look/sizes'
import { appWide } from './appWide'
import { Popup } from './Popup'
import { type DialogProps, useDialog } from './useDialog'

/** A dialog that slides down from the top edge and shows its children. */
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
