/*
 * Shows a searchable list of countries and hands the pressed one to `onSelect` before going back.
 * The typed text goes to the field at once and to the list as a deferred copy. `CountryList` is
 * memoized, so it skips the urgent render, in which its search is still the old one. This works
 * only while its other props stay the same, which is why `choose` is a stable callback.
 */
import { memo, type Ref, useCallback, useDeferredValue, useRef, useState } from 'react'
import { FlatList, Image, StyleSheet, TextInput, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { type CountryRecord, getCountryList } from '#/config/look/countries'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { Strings } from '#/strings/Strings'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { WarpperComponent } from '#/ui/screen/WarpperComponent'
import { textStyle } from '#/ui/textStyle'
import { COUNTRY_ROW_HEIGHT, CountryRow } from './CountryRow'

type Props = { route: { params?: RouteParams['SelectCountry'] } }

/**
 * The name is compared without regard to case, the code with the text as typed. An empty search
 * matches every country.
 */
const matches = (search: string) => {
  const name = search.toLowerCase()
  return ({ fullName, code }: CountryRecord) => fullName.toLowerCase().includes(name) || code.includes(search)
}

type ListProps = {
  search: string
  onPress: (country: CountryRecord) => void
  ref: Ref<FlatList<CountryRecord>>
}

const CountryList = memo(({ search, onPress, ref }: ListProps) => {
  // The function itself is passed, so the country list is fetched once per mount and not on each
  // search.
  const [countries] = useState(getCountryList)
  // The fixed row height lets the list calculate any position without measuring: row 10 starts at
  // ten heights. The key is the short name, because dial codes repeat; +44 belongs to four
  // countries.
  return (
    <FlatList
      ref={ref}
      data={countries.filter(matches(search))}
      keyExtractor={country => country.shortName}
      renderItem={({ item }) => <CountryRow item={item} onPress={onPress} />}
      getItemLayout={(_, index) => ({
        index,
        length: COUNTRY_ROW_HEIGHT,
        offset: COUNTRY_ROW_HEIGHT * index,
      })}
      initialNumToRender={12}
      // So only the flags in the visible part and next to it are loaded.
      windowSize={3}
      keyboardShouldPersistTaps="handled"
      showsVerticalScrollIndicator={false}
    />
  )
})

/** Lets the driver choose a country, which is handed to `onSelect`. */
export const SelectCountry = WarpperComponent(({ route }: Props) => {
  const [search, setSearch] = useState('')
  // Typing stays quick, because the long list is updated a moment later.
  const listedSearch = useDeferredValue(search)
  const list = useRef<FlatList<CountryRecord>>(null)
  // Shared by all rows, so quick presses on two different countries still give one result. It is
  // never reset, so one opened screen hands over at most one country.
  const isChosen = useRef(false)

  const choose = useCallback(
    (country: CountryRecord) => {
      if (isChosen.current) return
      // Set before the callback runs, so a press during it is ignored as well.
      isChosen.current = true
      route.params?.onSelect?.(country)
      NavigationService.goBack()
    },
    [route],
  )

  return (
    <MainContainer header={backHeader(Strings.SelectCountry)}>
      <View style={styles.search}>
        <Image source={Images.ic_SearchBlackIcon} />
        <TextInput
          aria-label={Strings.SerchHerePlaceholder}
          inputMode="search"
          placeholder={Strings.SerchHerePlaceholder}
          placeholderTextColor={Colors.BlackColor600}
          autoCorrect={false}
          value={search}
          style={styles.field}
          onChangeText={text => {
            setSearch(text)
            // Otherwise a new search could leave the list scrolled down, with its first results
            // out of sight. It jumps without animation, since the rows are about to change.
            list.current?.scrollToOffset({ offset: 0, animated: false })
          }}
        />
      </View>
      <CountryList ref={list} search={listedSearch} onPress={choose} />
    </MainContainer>
  )
})

/**
 * `minWidth: 0` lets the text field shrink inside its row instead of pushing beyond the edge.
 */
const styles = StyleSheet.create({
  search: {
    flexDirection: 'row',
    alignItems: 'center',
    height: SizeScale.size48,
    margin: SizeScale.size16,
    paddingHorizontal: SizeScale.size16,
    borderRadius: SizeScale.size24,
    backgroundColor: Colors.BlackColor100,
    gap: SizeScale.size12,
  },
  field: {
    flex: 1,
    minWidth: 0,
    height: '100%',
    ...textStyle('regular', 16),
  },
})
