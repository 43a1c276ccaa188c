/*
 * Shows records as radio buttons under a title and hands the selected one over when the button is
 * pressed. A press on a record only changes the local state; `onSubmitClick` is called from
 * `submit` alone. If nothing is selected, a toast appears instead.
 */
import { useState } from 'react'
import { ScrollView, StyleSheet, Text, View } from 'react-native'
import { SizeScale } from '#/config/look/SizeScale'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { showErrorToast } from '#/ui/dialogs/toasts'
import { moreBeneath } from '#/ui/screen/moreBeneath'
import { textStyle } from '#/ui/textStyle'
import { SingleSelectListItem } from './SingleSelectListItem'

type Props<Item> = {
  title?: string
  data: readonly Item[]
  /** The field with the id of a record. */
  keyName: keyof Item
  /** The field that is shown. */
  value: keyof Item
  /**
   * Need not be the same object as the one in `data`, since records are compared by `keyName`. If
   * the driver presses nothing else, this very object is handed over.
   */
  preSelectedItem?: Item
  submitBtnText?: string
  onSubmitClick: (item: Item) => void
}

/** Lets the driver choose one record. Show it in the bottom dialog, which `onSubmitClick` must then close. */
export function SingleSelectSheet<Item extends object>({
  title,
  data,
  keyName,
  value,
  preSelectedItem,
  submitBtnText = Strings.Submit,
  onSubmitClick,
}: Props<Item>) {
  // Read only at the first render; a later change of `preSelectedItem` does not move the
  // selection.
  const [selected, setSelected] = useState(preSelectedItem)

  const submit = () => {
    if (selected) onSubmitClick(selected)
    else showErrorToast(Strings.validation_select_item)
  }

  return (
    <View style={styles.sheet}>
      <Text role="heading" style={styles.title}>
        {title}
      </Text>
      <ScrollView role="radiogroup" aria-label={title} style={styles.list}>
        {data.map(item => (
          <SingleSelectListItem
            key={String(item[keyName])}
            item={item}
            value={value}
            selected={item[keyName] === selected?.[keyName]}
            onPress={setSelected}
          />
        ))}
      </ScrollView>
      <Button title={submitBtnText} style={styles.submit} onPress={submit} />
    </View>
  )
}

/**
 * The sheet's height is limited and only the list may shrink, so a long list scrolls while the
 * title and the button stay in view.
 */
const styles = StyleSheet.create({
  sheet: { alignSelf: 'stretch', maxHeight: SizeScale.size500, paddingVertical: SizeScale.size24 },
  title: {
    paddingHorizontal: SizeScale.size24,
    ...textStyle('semibold', 20),
  },
  list: { flexShrink: 1, marginVertical: SizeScale.size16, ...moreBeneath },
  submit: { marginHorizontal: SizeScale.size24 },
})
