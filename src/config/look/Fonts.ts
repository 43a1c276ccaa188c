import { device } from '#/platform/device'
import { addFontFamily } from '#/platform/fontFaces'
import { scaled, type WholeNumbers } from './sizes'

const pixels = Array.from({ length: 25 }, (_, index) => index + 10)

const name = device.isIOS
  ? {
      Heavy: 'SFProText-Heavy',
      regular: 'SFProText-Regular',
      mediumbold: 'SFProText-Bold',
      medium: 'SFProText-Medium',
      semibold: 'SFProText-Semibold',
      light: 'SFProText-Light',
      bold: 'SFProText-Bold',
    }
  : {
      Heavy: 'sf_pro_text_heavy',
      regular: 'sf_pro_text',
      mediumbold: 'sf_pro_text_bold',
      medium: 'sf_pro_text_medium',
      semibold: 'sf_pro_text_semibold',
      light: 'sf_pro_text_light',
      bold: 'sf_pro_text_bold',
    }

addFontFamily(name.light, '300')
addFontFamily(name.regular, '400')
addFontFamily(name.medium, '500')
addFontFamily(name.semibold, '600')
addFontFamily(name.bold, '700')
addFontFamily(name.Heavy, '800')

/** Smaller texts nobody reads at the wheel, however small his phone. */
const SMALLEST = 12

/** Text sizes, which follow the screen as `SizeScale` does, and the families of the one typeface. */
export const Fonts = {
  size: Object.fromEntries(
    pixels.map(size => [`_${size}px`, Math.max(scaled(size), Math.min(size, SMALLEST))]),
  ) as Readonly<Record<`_${WholeNumbers<10, 35>}px`, number>>,
  name,
}
