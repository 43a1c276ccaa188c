/*
 * Shows a list from which one or several entries can be chosen, and hands the result to `onSelect`
 * before going back. `useChoice` holds the whole state: the ids that are selected, whether an
 * entry was pressed, and the typed answer. The screen only draws this state and calls `press` and
 * `done`. Ids are kept as texts in the order of pressing, because the value comes in and goes out
 * as one text with commas.
 */
import { useRef, useState } from 'react'
import { Image, StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { ChoiceEntry } from '#/core/navigation/params/shell'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { Clickable } from '#/ui/buttons/Clickable'
import { CommonStyle } from '#/ui/CommonStyle'
import { showErrorToast } from '#/ui/dialogs/toasts'
import { CustomTextInput } from '#/ui/inputs/CustomTextInput'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { NoDataView } from '#/ui/screen/NoDataView'
import { ScrollContainer } from '#/ui/screen/ScrollContainer'
import { WarpperComponent } from '#/ui/screen/WarpperComponent'
import { textStyle } from '#/ui/textStyle'

type Params = RouteParams['MultiSelectList']

/** The value of the entry "Other". In a list for a single choice, the driver can then type his own answer. */
const OTHER = '-1'

/**
 * The driver's choice until he confirms it. The entries are those with which the screen was opened; later params are
 * ignored.
 */
function useChoice(params: Params) {
  const [{ list = [], single = false, value, onSelect }] = useState(params)
  // An absent or empty value must give no ids at all; splitting an empty text would give one blank
  // id, which would count as a choice.
  const [selectedIds, setSelectedIds] = useState(() => (value ? value.split(',') : []))
  // In a list for a single choice, an entry chosen earlier is shown but does not count until the
  // driver presses one.
  const [isPressed, setIsPressed] = useState(false)
  const [otherOption, setOtherOption] = useState('')
  // A ref changes at once, without waiting for a new render, so it also stops a second press that
  // comes before the screen has closed.
  const isClickedOnce = useRef(false)
  // "Other" must be pressed on this screen; if it was merely preselected, the text field stays
  // hidden.
  const isOther = single && isPressed && selectedIds[0] === OTHER

  // Entries may have numbers as values, while the ids are texts, so both sides are compared as
  // texts.
  const isSelected = (entry: ChoiceEntry) => selectedIds.includes(String(entry.value))

  const press = (entry: ChoiceEntry) => {
    const id = String(entry.value)
    setIsPressed(true)
    // A single choice replaces the previous one, and pressing it again does not clear it. In a
    // list for several choices a press toggles the entry, and an added id goes to the end.
    if (single) setSelectedIds([id])
    else setSelectedIds(isSelected(entry) ? selectedIds.filter(other => other !== id) : [...selectedIds, id])
  }

  // The refusals come before the lock is set, so the driver can still correct his choice and press
  // again. An empty choice among several is ignored without a toast.
  const done = () => {
    if (single && !isPressed) return showErrorToast('Please select atleast on option')
    if (isOther && !otherOption.trim()) return showErrorToast(Strings.select_package_other)
    if (!selectedIds.length || isClickedOnce.current) return
    isClickedOnce.current = true
    // With "7,3" chosen, the value keeps that order, but the labels are filtered from the list and
    // so follow its order. An id that is not in the list stays in the value without a label.
    onSelect?.(
      isOther
        ? { value: otherOption, label: [otherOption] }
        : { value: selectedIds.join(','), label: list.filter(isSelected).map(({ label }) => label) },
    )
    NavigationService.goBack()
  }

  return { list, single, isSelected, press, done, isOther, otherOption, setOtherOption }
}

/** Lets the driver choose one or several entries of a list. */
export const MultiSelectList = WarpperComponent(({ route }: { route: { params: Params } }) => {
  // `other` collects the three fields that serve the typed answer.
  const { list, single, isSelected, press, done, ...other } = useChoice(route.params)
  return (
    <MainContainer header={backHeader(route.params.title ?? '')}>
      {list.length ? (
        <ScrollContainer>
          <View role={single ? 'radiogroup' : 'group'} aria-label={route.params.title}>
            {list.map(entry => (
              <Clickable
                key={entry.value}
                role={single ? 'radio' : 'checkbox'}
                aria-checked={isSelected(entry)}
                onDoublePressDelay={50}
                style={styles.row}
                onPress={() => press(entry)}
              >
                <Text style={styles.label}>{entry.label}</Text>
                {isSelected(entry) && <Image source={Images.ic_CheckMarkBlueIcon} />}
              </Clickable>
            ))}
          </View>
        </ScrollContainer>
      ) : (
        <NoDataView message="No data found" />
      )}
      <View style={CommonStyle.footStyle}>
        {other.isOther && (
          <CustomTextInput
            label="Specify here"
            disabledFloating
            value={other.otherOption}
            onChangeText={other.setOtherOption}
          />
        )}
        <Button title={Strings.btndone} onPress={done} />
      </View>
    </MainContainer>
  )
})

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: SizeScale.size56,
    marginHorizontal: SizeScale.size16,
    paddingVertical: SizeScale.size8,
    borderBottomWidth: 1,
    borderBottomColor: Colors.BlackColor200,
    gap: SizeScale.size16,
  },
  label: {
    flex: 1,
    ...textStyle('regular', 17),
  },
})
