import { I18nManager } from 'react-native'

/** The style for a picture with a direction, such as an arrow. It is mirrored in right-to-left languages. */
export const mirrored = () => I18nManager.getConstants().isRTL && ({ transform: [{ scaleX: -1 }] } as const)
