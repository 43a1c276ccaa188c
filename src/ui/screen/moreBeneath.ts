import type { ViewStyle } from 'react-native'
import { Colors } from '#/config/look/Colors'

const PATCH = `linear-gradient(${Colors.Defaultwhite}, ${Colors.Defaultwhite})`
const SHADOW = 'linear-gradient(transparent, rgba(0, 0, 0, 0.18))'

/**
 * For a white scroll view: a shadow along its lower edge for as long as there is more beneath. Phones hide their scroll
 * bars, and a list may end exactly between two rows. A white patch lies at the end of the content, scrolls with it and
 * covers the shadow there.
 */
export const moreBeneath = {
  backgroundImage: `${PATCH}, ${SHADOW}`,
  backgroundAttachment: 'local, scroll',
  backgroundPosition: 'bottom',
  backgroundRepeat: 'no-repeat',
  backgroundSize: '100% 16px',
} as ViewStyle
