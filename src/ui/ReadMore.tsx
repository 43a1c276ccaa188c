import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react'
import { type StyleProp, StyleSheet, Text, type TextStyle, TouchableOpacity, View } from 'react-native'

type Props = {
  children: ReactNode
  /** The number of lines that show before the driver opens the text. */
  numberOfLines?: number
  style?: StyleProp<TextStyle>
  buttonStyle?: StyleProp<TextStyle>
  renderTruncatedFooter?: (expand: () => void) => ReactNode
  renderRevealedFooter?: (collapse: () => void) => ReactNode
  /** Called once, when it is known whether the text is cut. */
  onReady?: () => void
}

/**
 * Cuts a long text after a few lines, with a link to read it all. Whether it is long enough is measured only once, when
 * it first shows.
 */
export function ReadMore({
  children,
  numberOfLines,
  style,
  buttonStyle,
  renderTruncatedFooter,
  renderRevealedFooter,
  onReady,
}: Props) {
  const text = useRef<Text>(null)
  const [fullHeight, setFullHeight] = useState<number>()
  const [shouldShowReadMore, setShouldShowReadMore] = useState(false)
  const [showAllText, setShowAllText] = useState(false)
  const measured = fullHeight !== undefined

  const compare = useEffectEvent((height: number) => {
    if (fullHeight === undefined) {
      setFullHeight(height)
      return
    }
    setShouldShowReadMore(fullHeight > height)
    onReady?.()
  })

  // Runs twice: first it measures the whole text, then the cut one.
  // biome-ignore lint/correctness/useExhaustiveDependencies: the second measure waits for the folded text
  useEffect(() => {
    let isDrawn = true
    const frame = requestAnimationFrame(() =>
      text.current?.measure((_x, _y, _width, height) => {
        if (isDrawn) compare(height)
      }),
    )
    return () => {
      isDrawn = false
      cancelAnimationFrame(frame)
    }
  }, [measured])

  const link = (title: string, onPress: () => void) => (
    <TouchableOpacity role="button" style={styles.link} onPress={onPress}>
      <Text style={[styles.linkText, buttonStyle]}>{title}</Text>
    </TouchableOpacity>
  )
  const expand = () => setShowAllText(true)
  const collapse = () => setShowAllText(false)

  return (
    <View>
      <Text ref={text} numberOfLines={measured && !showAllText ? numberOfLines : undefined} style={style}>
        {children}
      </Text>
      {shouldShowReadMore && !showAllText && (renderTruncatedFooter?.(expand) ?? link('Read more', expand))}
      {shouldShowReadMore && showAllText && (renderRevealedFooter?.(collapse) ?? link('Hide', collapse))}
    </View>
  )
}

const styles = StyleSheet.create({
  link: { alignSelf: 'flex-end', paddingVertical: 4 },
  linkText: { color: 'blue', fontSize: 12 },
})
