// Other code may import this module by its name, so keep it. Build nothing on it.

export * as Constants from '#/config/codes/Constants'
export { Colors } from '#/config/look/Colors'
export { Fonts } from '#/config/look/Fonts'
export { Images } from '#/config/look/Images'
export { hp, wp } from '#/config/look/sizes'
export { Strings } from '#/strings/Strings'
export { Utils } from './Utils'
