export const Fonts = {
  size: {} as Readonly<Record<`_${number}px`, number>>,
  name: {
    Heavy: 'sf_pro_text_heavy',
    regular: 'sf_pro_text',
    mediumbold: 'sf_pro_text_bold',
    medium: 'sf_pro_text_medium',
    semibold: 'sf_pro_text_semibold',
    light: 'sf_pro_text_light',
    bold: 'sf_pro_text_bold',
  },
}
