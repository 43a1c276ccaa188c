import type { TextStyle } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'

type Size = keyof typeof Fonts.size extends `_${infer Pixels extends number}px` ? Pixels : never

/** Aligns text to the side on which the language begins. The browser knows "start", but react-native's types do not. */
export const alignStart = { textAlign: 'start' as 'auto' } as const

/** Aligns each line of a value to the side on which the language ends, where shorter values stand. */
export const alignEnd = { textAlign: 'end' as 'auto' } as const

/** Font, size and colour of a text. Use it inside a style: `{ ...textStyle('medium', 17), marginTop: 8 }`. */
export const textStyle = (
  weight: keyof typeof Fonts.name,
  size: Size,
  color = Colors.BlackColor900,
): TextStyle => ({ color, fontFamily: Fonts.name[weight], fontSize: Fonts.size[`_${size}px`], ...alignStart })
