import type { TextStyle } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'

type Size = keyof typeof Fonts.size extends `_${infer Pixels extends number}px` ? Pixels : never

/** Text begins on the side on which the language begins. The page knows "start"; react-native's types do not. */
export const alignStart = { textAlign: 'start' as 'auto' } as const

/** The look of a text, to be spread into a style: `{ ...textStyle('medium', 17), marginTop: 8 }`. */
export const textStyle = (
  weight: keyof typeof Fonts.name,
  size: Size,
  color = Colors.BlackColor900,
): TextStyle => ({ color, fontFamily: Fonts.name[weight], fontSize: Fonts.size[`_${size}px`], ...alignStart })
