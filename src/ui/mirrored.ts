import { I18nManager } from 'react-native'

/** For a picture that points somewhere: it points the other way where the language is read from right to left. */
export const mirrored = () => I18nManager.getConstants().isRTL && ({ transform: [{ scaleX: -1 }] } as const)
