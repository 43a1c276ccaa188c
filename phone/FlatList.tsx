/*
 * Gives react-native-web's list the scroll view of `renderListScroll`, unless the props bring
 * another.
 */
import type { FlatListProps } from 'react-native'
import { FlatList as WebFlatList } from 'react-native-web'
import { renderListScroll } from './renderListScroll'

export const FlatList = <Item,>(props: FlatListProps<Item>) => (
  <WebFlatList renderScrollComponent={renderListScroll} {...props} />
)
