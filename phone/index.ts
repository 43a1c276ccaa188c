export * from 'react-native-web'
export { AccessibilityInfo } from './AccessibilityInfo'
export { Alert } from './Alert'
export { Animated } from './Animated'
export { AppRegistry } from './AppRegistry'
export { BackHandler } from './BackHandler'
export { CoverContext, isCovered, onCoverChange, setCovered } from './cover'
export { Dimensions, useWindowDimensions } from './Dimensions'
export { exitApp, onExit } from './exitApp'
export { FlatList } from './FlatList'
export { areHandsFree, isTouching } from './hands'
export { holdBackButton, ignoreSwipesWhile, pressBack } from './hardwareBack'
export { I18nManager, layOut, useDirection } from './I18nManager'
export { InteractionManager } from './InteractionManager'
export { Linking } from './Linking'
export { LogBox } from './LogBox'
export { Modal } from './Modal'
export {
  askForPosition,
  isPositionRefused,
  notePosition,
  PermissionsAndroid,
  sawNotificationQuestion,
} from './PermissionsAndroid'
export { phoneSwitches } from './phoneSwitches'
export { RefreshControl } from './RefreshControl'
export { ScrollView } from './ScrollView'
export { SectionList } from './SectionList'
export { Share } from './Share'
export { StatusBar } from './StatusBar'
export { keepSigns, Text } from './Text'
export { TextInput } from './TextInput'
export { endPresses, HURRY, holdTapsToTheirStart, isMeant, isTap } from './taps'
export { Vibration } from './Vibration'
