import { I18nManager, Image } from 'react-native'
import { Images } from '#/config/look/Images'

/** Points the way in which the language is read. */
export const ForwardArrow = () => (
  <Image
    source={Images.ic_RightBlackArriw}
    style={I18nManager.getConstants().isRTL && { transform: [{ scaleX: -1 }] }}
  />
)
