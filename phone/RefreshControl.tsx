import { useEffect, useRef, useState } from 'react'
import type { RefreshControlProps } from 'react-native'
import { ActivityIndicator, StyleSheet, View } from 'react-native-web'
import { followPull } from './followPull'

const SIZE = 40
/**
 * The distance of the indicator from the top while the content is refreshed. If the driver has pulled the indicator at
 * least this far when he lets go, the refresh begins.
 */
const REST = 24

/** The first child of a scroll view. When the driver pulls the content down at the top, it is refreshed. */
export function RefreshControl({
  refreshing,
  onRefresh,
  enabled = true,
  colors,
  tintColor,
  progressBackgroundColor = '#ffffff',
  progressViewOffset = 0,
}: RefreshControlProps) {
  const place = useRef<View>(null)
  const refresh = useRef(onRefresh)
  const [pull, setPull] = useState(0)

  useEffect(() => {
    refresh.current = onRefresh
  })
  useEffect(() => {
    const scroller = (place.current as unknown as HTMLElement | null)?.parentElement
    if (!scroller || !enabled || refreshing) return
    return followPull(scroller, {
      onPull: setPull,
      onRelease(distance) {
        setPull(0)
        if (distance >= SIZE + REST) refresh.current?.()
      },
    })
  }, [enabled, refreshing])

  const down = refreshing ? SIZE + REST : pull
  return (
    <View ref={place} style={styles.place}>
      {down > 0 && (
        <View
          style={[
            styles.indicator,
            {
              top: progressViewOffset - SIZE,
              backgroundColor: progressBackgroundColor,
              transform: [{ translateY: down }],
            },
          ]}
        >
          <ActivityIndicator
            animating={refreshing}
            hidesWhenStopped={false}
            color={colors?.[0] ?? tintColor}
          />
        </View>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  place: { position: 'sticky' as 'absolute', top: 0, height: 0, zIndex: 1, alignItems: 'center' },
  indicator: {
    position: 'absolute',
    width: SIZE,
    height: SIZE,
    borderRadius: SIZE / 2,
    alignItems: 'center',
    justifyContent: 'center',
    boxShadow: '0 1px 4px #0005',
  },
})
