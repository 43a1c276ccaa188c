import { Image } from 'react-native'
import { Images } from '#/config/look/Images'
import { mirrored } from '#/ui/mirrored'

/** An arrow that points in the reading direction: to the left in right-to-left languages. */
export const ForwardArrow = () => <Image source={Images.ic_RightBlackArriw} style={mirrored()} />
