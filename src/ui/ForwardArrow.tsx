import { Image } from 'react-native'
import { Images } from '#/config/look/Images'
import { mirrored } from '#/ui/mirrored'

/** Points the way in which the language is read. */
export const ForwardArrow = () => <Image source={Images.ic_RightBlackArriw} style={mirrored()} />
