import { StyleSheet, Text } from 'react-native'
import { SizeScale } from '#/config/look/SizeScale'
import { touchable } from '#/config/look/sizes'
import { store } from '#/core/store/store'
import { formateAmountByCurrencyExchageRate } from '#/rules/amounts'
import { Clickable } from '#/ui/buttons/Clickable'
import { textStyle } from '#/ui/textStyle'
import { RadioIcon } from './RadioIcon'

type Props<Item> = {
  item: Item
  /** The field that is shown. */
  value: keyof Item
  selected: boolean
  onPress: (item: Item) => void
}

/**
 * A record in a list for a single choice. If it has a fare and the company has a second currency, the fare shows in that.
 */
export function SingleSelectListItem<Item extends object>({ item, value, selected, onPress }: Props<Item>) {
  const { secondary_company_currency } = store.getState().session
  const fare = secondary_company_currency && 'totalFare' in item ? Number(item.totalFare) : 0
  return (
    <Clickable
      role="radio"
      aria-checked={selected}
      onDoublePressDelay={50}
      style={styles.row}
      onPress={() => onPress(item)}
    >
      <RadioIcon selected={selected} />
      <Text style={styles.name}>
        {String(item[value])}
        {!!fare && ` ${formateAmountByCurrencyExchageRate(fare)}`}
      </Text>
    </Clickable>
  )
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: touchable(48),
    paddingHorizontal: SizeScale.size24,
    gap: SizeScale.size12,
  },
  name: {
    flex: 1,
    ...textStyle('regular', 16),
  },
})
