import { StyleSheet, View, type ViewProps } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { CommonStyle } from '#/ui/CommonStyle'
import { Toolbar, type ToolbarHeader } from './Toolbar'

type Props = ViewProps & { header?: ToolbarHeader }

/** The frame of a screen: a header when it is given, and a white body. */
export const MainContainer = ({ header, children, ...props }: Props) => (
  <View style={CommonStyle.containerStyle} {...props}>
    {header && <Toolbar {...header} />}
    <View style={styles.body}>{children}</View>
  </View>
)

const styles = StyleSheet.create({ body: { flex: 1, backgroundColor: Colors.Defaultwhite } })
