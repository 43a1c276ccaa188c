import type { FunctionComponent } from 'react'
import type { Animated as PhoneAnimated } from 'react-native'
import { Platform } from 'react-native-web'
import Implementation from 'react-native-web/dist/vendor/react-native/Animated/AnimatedImplementation.js'
import Mock from 'react-native-web/dist/vendor/react-native/Animated/AnimatedMock.js'
import ScrollView from 'react-native-web/dist/vendor/react-native/Animated/components/AnimatedScrollView.js'
import Text from 'react-native-web/dist/vendor/react-native/Animated/components/AnimatedText.js'
import View from 'react-native-web/dist/vendor/react-native/Animated/components/AnimatedView.js'
import createAnimatedComponent from 'react-native-web/dist/vendor/react-native/Animated/createAnimatedComponent.js'
import { Image } from './Image'

/**
 * Without the animated lists, because they would make the first screen's script larger. `animatedLists.ts` adds the one
 * that is used.
 */
export const Animated = {
  ...(Platform.isTesting ? Mock : Implementation),
  Image: createAnimatedComponent(Image as FunctionComponent),
  ScrollView,
  Text,
  View,
} as unknown as Omit<typeof PhoneAnimated, 'FlatList' | 'SectionList'>
