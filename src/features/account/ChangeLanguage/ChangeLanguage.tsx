/*
 * Draws the list of languages as a group of radio buttons, with a DONE button below. It holds no
 * state of its own: `useChangeLanguage` supplies the list, the selected index and the fetching
 * flag, and takes back the touched index and the press on DONE. The words of a touched language
 * are fetched first, and only DONE carries out the change.
 */
import { Image, StyleSheet, Text, View } from 'react-native'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { rowStyles } from '#/features/account/rows'
import { Strings } from '#/strings/Strings'
import type { LanguageRecord } from '#/strings/StringTable'
import { Button } from '#/ui/buttons/Button'
import { Clickable } from '#/ui/buttons/Clickable'
import { Spinner } from '#/ui/Spinner'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { ScrollContainer } from '#/ui/screen/ScrollContainer'
import { useChangeLanguage } from './useChangeLanguage'

/**
 * `isFetching` concerns this row alone: its words are on the way.
 */
type RowProps = { item: LanguageRecord; selected: boolean; isFetching: boolean; onPress: () => void }

/**
 * A row that is being fetched is already checked for screen readers, but it shows the spinner in
 * place of the checkmark until its words have arrived.
 */
const LanguageRow = ({ item, selected, isFetching, onPress }: RowProps) => (
  <Clickable
    role="radio"
    aria-checked={selected}
    aria-busy={isFetching}
    style={rowStyles.row}
    onPress={onPress}
  >
    <Text style={[rowStyles.title, styles.name]}>{item.name}</Text>
    {isFetching ? <Spinner /> : selected && <Image source={Images.ic_CheckmarkBlackIcon} />}
  </Clickable>
)

/**
 * Lets the driver choose one of the company's languages. Only the settings pass `edit`, for a back button: at the first
 * start there is nothing to go back to.
 */
export function ChangeLanguage({ route }: { route: { params?: RouteParams['ChangeLanguage'] } }) {
  // `selectedIndex` is -1 while no listed language is chosen, for example in the fallback list.
  // Then no row is checked and DONE is disabled. `isFetching` is a single flag for the whole
  // screen, so it is combined with the index to mark just the touched row.
  const { languageList, selectedIndex, isFetching, onLanguageClicked, onDone } = useChangeLanguage()
  const title = Strings.changelanguageHeaderTitle
  return (
    <MainContainer header={route.params?.edit ? backHeader(title) : { title, light: true }}>
      <ScrollContainer>
        <View role="radiogroup" aria-label={title}>
          {languageList.map((item, index) => (
            <LanguageRow
              key={item.id}
              item={item}
              selected={index === selectedIndex}
              isFetching={isFetching && index === selectedIndex}
              onPress={() => onLanguageClicked(index)}
            />
          ))}
        </View>
      </ScrollContainer>
      <Button
        title={Strings.btndone}
        disabled={selectedIndex < 0 || isFetching}
        style={styles.done}
        onPress={onDone}
      />
    </MainContainer>
  )
}

const styles = StyleSheet.create({
  name: { flex: 1 },
  done: { margin: SizeScale.size16 },
})
