/*
 * Keeps a count in its own state and moves it by one with each accepted press. The props set the
 * start and the limits, and `onChange` carries each new number out to the parent. A press at a
 * limit changes nothing and is not reported.
 */
import { useState } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import { SizeScale } from '#/config/look/SizeScale'
import { touchable } from '#/config/look/sizes'
import { Clickable } from './buttons/Clickable'
import { CommonStyle } from './CommonStyle'
import { Icon } from './Icon'
import { motion } from './motion'

type Props = {
  /** The count to begin with. If 0 or absent, it begins with `minValue`. */
  value?: number
  minValue?: number
  maxValue?: number
  onChange?: (count: number) => void
}

/** A number between two limits, with a minus and a plus button. */
export function CounterView({ value, minValue = 0, maxValue = 10, onChange }: Props) {
  // The start is read on the first render only. A later `value` from the parent does not move the
  // count.
  const [count, setCount] = useState(value || minValue)

  // Both buttons check their limit before they call this. The parent hears of presses only, not of
  // the start value.
  const take = (next: number) => {
    onChange?.(next)
    setCount(next)
  }

  // The `key` on the number makes React build a new text for each count, so its animation plays
  // again, while the live region around it stays in place.
  return (
    <View style={CommonStyle.horizontalContainerStyleWithCenter}>
      <Clickable
        aria-label="-"
        onDoublePressDelay={50}
        style={styles.button}
        onPress={() => count > minValue && take(count - 1)}
      >
        <Icon name="remove" size={24} color={Colors.RedColor500} />
      </Clickable>
      <View aria-live="polite" style={styles.count}>
        <Text key={count} style={[styles.number, motion.appear]}>
          {count}
        </Text>
      </View>
      <Clickable
        aria-label="+"
        onDoublePressDelay={50}
        style={styles.button}
        onPress={() => count < maxValue && take(count + 1)}
      >
        <Icon name="add" size={24} color={Colors.LightBlueColor500} />
      </Clickable>
    </View>
  )
}

const styles = StyleSheet.create({
  button: {
    width: touchable(50),
    height: touchable(50),
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: SizeScale.size8,
    backgroundColor: Colors.BlackColor200,
  },
  count: {
    width: SizeScale.size50,
    height: SizeScale.size30,
    alignItems: 'center',
    justifyContent: 'center',
  },
  number: { color: Colors.BlackColor900, fontFamily: Fonts.name.medium, fontSize: Fonts.size._20px },
})
