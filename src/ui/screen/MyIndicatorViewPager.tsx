import { Children, type ReactNode, useRef, useState } from 'react'
import {
  I18nManager,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  Pressable,
  ScrollView,
  type StyleProp,
  StyleSheet,
  View,
  type ViewStyle,
} from 'react-native'
import { SizeScale } from '#/config/look/SizeScale'
import { wp } from '#/config/look/sizes'

type Props = {
  /** The pages. */
  children: ReactNode
  containerStyle?: StyleProp<ViewStyle>
  onPageSelected?: (event: { position: number }) => void
  showDots?: boolean
  CircleStyle?: StyleProp<ViewStyle>
  selectedCircleStyle?: StyleProp<ViewStyle>
}

/** Pages to swipe through, with a dot for each. */
export function MyIndicatorViewPager({
  children,
  containerStyle,
  onPageSelected,
  showDots = false,
  CircleStyle,
  selectedCircleStyle,
}: Props) {
  const [page, setPage] = useState(0)
  const [width, setWidth] = useState(() => wp(100))
  const pager = useRef<ScrollView>(null)
  const pages = Children.toArray(children)

  const followScroll = ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
    // The offset from the first page. In right-to-left languages that is at the right end, and the offset is negative.
    const position = Math.round(Math.abs(nativeEvent.contentOffset.x) / nativeEvent.layoutMeasurement.width)
    if (position === page) return
    setPage(position)
    onPageSelected?.({ position })
  }

  const turnTo = (position: number) => {
    const x = position * width
    pager.current?.scrollTo({ x: I18nManager.getConstants().isRTL ? -x : x })
  }

  return (
    <View style={containerStyle}>
      <ScrollView
        ref={pager}
        horizontal
        pagingEnabled
        tabIndex={0}
        showsHorizontalScrollIndicator={false}
        scrollEventThrottle={16}
        style={containerStyle}
        onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
        onScroll={followScroll}
      >
        {pages.map((content, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a page is known by its place
          <View key={index} style={{ width }}>
            {content}
          </View>
        ))}
      </ScrollView>
      {showDots && pages.length > 1 && (
        <View role="tablist" style={styles.dots}>
          {pages.map((_content, index) => (
            <Pressable
              // biome-ignore lint/suspicious/noArrayIndexKey: a page is known by its place
              key={index}
              role="tab"
              aria-label={`${index + 1} / ${pages.length}`}
              aria-selected={index === page}
              style={styles.dotArea}
              onPress={() => turnTo(index)}
            >
              <View style={[styles.dot, index === page ? selectedCircleStyle : CircleStyle]} />
            </Pressable>
          ))}
        </View>
      )}
    </View>
  )
}

/** The size of the area in which a touch counts for a dot. It does not shrink on a small screen. */
const DOT_AREA = 28

const styles = StyleSheet.create({
  dots: {
    position: 'absolute',
    bottom: 20 - (DOT_AREA - SizeScale.size8) / 2,
    start: 0,
    end: 0,
    flexDirection: 'row',
    justifyContent: 'center',
    pointerEvents: 'box-none',
  },
  dotArea: { width: DOT_AREA, height: DOT_AREA, alignItems: 'center', justifyContent: 'center' },
  dot: { width: SizeScale.size8, height: SizeScale.size8, borderRadius: SizeScale.size4 },
})
