import FlatList from 'react-native-web/dist/vendor/react-native/Animated/components/AnimatedFlatList.js'
import { Animated } from './Animated'

// Only a bar of tabs is drawn by one. It comes with the first, and not with the first screen.
Object.assign(Animated, { FlatList })
