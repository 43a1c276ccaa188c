import { StyleSheet } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { SizeScale } from '#/config/look/SizeScale'
import { textStyle } from '#/ui/textStyle'

/** Shared by the list of services and the list of vehicle types. */
export const rowStyles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: SizeScale.size16,
    paddingHorizontal: SizeScale.size16,
    borderBottomWidth: 1,
    borderBottomColor: Colors.BlackColor300,
  },
  title: { ...textStyle('medium', 17), flex: 1 },
})
