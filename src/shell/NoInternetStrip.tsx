import { useEffect, useRef } from 'react'
import { Animated, StatusBar, StyleSheet, Text } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import { Strings } from '#/strings/Strings'

/** A strip that slides in at the top of the screen while the internet cannot be reached. */
export function NoInternetStrip() {
  const slide = useRef(new Animated.Value(-100)).current

  useEffect(() => {
    Animated.timing(slide, { toValue: 0, duration: 1000, useNativeDriver: false }).start()
  }, [slide])

  return (
    <Animated.View role="alert" style={[styles.strip, { transform: [{ translateY: slide }] }]}>
      <Text style={styles.text}>{Strings.please_check_internet}</Text>
    </Animated.View>
  )
}

const styles = StyleSheet.create({
  strip: {
    position: 'absolute',
    top: 0,
    start: 0,
    end: 0,
    paddingTop: (StatusBar.currentHeight ?? 0) + 10,
    paddingBottom: 8,
    backgroundColor: Colors.RedColor700,
    // The strip covers the headers, whose buttons the driver still needs.
    pointerEvents: 'none',
  },
  text: {
    color: Colors.Defaultwhite,
    fontFamily: Fonts.name.regular,
    fontSize: Fonts.size._14px,
    textAlign: 'center',
  },
})
