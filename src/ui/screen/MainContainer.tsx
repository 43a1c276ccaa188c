import { use, useDeferredValue } from 'react'
import { StyleSheet, View, type ViewProps } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { CommonStyle } from '#/ui/CommonStyle'
import { HeaderFirst } from './HeaderFirst'
import { Toolbar, type ToolbarHeader } from './Toolbar'

type Props = ViewProps & { header?: ToolbarHeader }

/** The frame of a screen: a header when it is given, and a white body. */
export function MainContainer({ header, children, ...props }: Props) {
  const isBodyDue = useDeferredValue(true, !use(HeaderFirst))
  return (
    <View style={CommonStyle.containerStyle} {...props}>
      {header && <Toolbar {...header} />}
      <View style={styles.body}>{isBodyDue && children}</View>
    </View>
  )
}

const styles = StyleSheet.create({ body: { flex: 1, backgroundColor: Colors.Defaultwhite } })
