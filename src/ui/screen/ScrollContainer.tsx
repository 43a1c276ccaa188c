import { type Ref, useEffect, useEffectEvent, useImperativeHandle, useRef, useState } from 'react'
import { RefreshControl, ScrollView, type ScrollViewProps, StyleSheet, View } from 'react-native'
import { CommonStyle } from '#/ui/CommonStyle'
import { moreBeneath } from './moreBeneath'

/** A mounted container. Scroll it with `contentRef.scrollTo`. */
export type ScrollContainerInstance = { readonly contentRef: ScrollView | null }

type Props = Omit<ScrollViewProps, 'ref'> & {
  /** Called when the driver pulls the content down at the top. */
  onRefresh?: () => void
  refreshing?: boolean
  onRef?: (container: ScrollContainerInstance) => void
  ref?: Ref<ScrollContainerInstance>
}

/** The scrolling content of a screen. It is at least as high as the available space. */
export function ScrollContainer({ children, onRefresh, refreshing = false, onRef, ref, ...props }: Props) {
  const content = useRef<ScrollView>(null)
  const [container] = useState<ScrollContainerInstance>(() => ({
    get contentRef() {
      return content.current
    },
  }))
  useImperativeHandle(ref, () => container, [container])
  const handOver = useEffectEvent(() => onRef?.(container))
  useEffect(() => handOver(), [])

  return (
    <ScrollView
      ref={content}
      bounces={!refreshing}
      keyboardShouldPersistTaps="handled"
      showsVerticalScrollIndicator={false}
      refreshControl={
        onRefresh || refreshing ? <RefreshControl refreshing={refreshing} onRefresh={onRefresh} /> : undefined
      }
      style={styles.scroller}
      contentContainerStyle={styles.content}
      {...props}
    >
      <View style={CommonStyle.containerStyle}>{children}</View>
    </ScrollView>
  )
}

const styles = StyleSheet.create({ scroller: { flex: 1, ...moreBeneath }, content: { flexGrow: 1 } })
