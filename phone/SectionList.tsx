import type { SectionListProps } from 'react-native'
import { SectionList as WebSectionList } from 'react-native-web'
import { renderListScroll } from './renderListScroll'

export const SectionList = <Item, Section>(props: SectionListProps<Item, Section>) => (
  <WebSectionList renderScrollComponent={renderListScroll} {...props} />
)
