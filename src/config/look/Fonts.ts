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

/** Layout units. A driver cannot read smaller texts at the wheel, so texts do not shrink below this on a small phone. */
const SMALLEST = 12

/** The text sizes, which depend on the size of the screen like those of `SizeScale`, and the font families. */
export const Fonts = {
  size: Object.fromEntries(
    pixels.map(size => [`_${size}px`, Math.max(scaled(size), Math.min(size, SMALLEST))]),
  ) as Readonly<Record<`_${WholeNumbers<10, 35>}px`, number>>,
  name,
}
