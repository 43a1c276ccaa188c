import { use, useDeferredValue } from 'react'
import { StyleSheet, View, type ViewProps } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { CommonStyle } from '#/ui/CommonStyle'
import { HeaderFirst } from './HeaderFirst'
import { Toolbar, type ToolbarHeader } from './Toolbar'

type Props = ViewProps & {
  header?: ToolbarHeader
  /** On a phone held sideways, the body takes the whole width, as a map needs it. */
  isWide?: boolean
}

/** The frame of a screen: a white body, and a header if one is given. */
export function MainContainer({ header, isWide = false, children, ...props }: Props) {
  const isBodyDue = useDeferredValue(true, !use(HeaderFirst))
  return (
    <View style={styles.screen} {...props}>
      {header && <Toolbar {...header} />}
      <View style={[styles.body, !isWide && CommonStyle.columnStyle]}>{isBodyDue && children}</View>
    </View>
  )
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: Colors.Defaultwhite },
  body: { flex: 1 },
})
