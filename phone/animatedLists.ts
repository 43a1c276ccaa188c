import FlatList from 'react-native-web/dist/vendor/react-native/Animated/components/AnimatedFlatList.js'
import { Animated } from './Animated'

// Only the bar of tabs uses an animated list. This file is loaded together with that, and not with the first screen.
Object.assign(Animated, { FlatList })
