import { useEffect, useState } from 'react'
import { ScrollView, type StyleProp, StyleSheet, Text, type ViewStyle } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import { SizeScale } from '#/config/look/SizeScale'
import { touchable } from '#/config/look/sizes'
import { Clickable } from '#/ui/buttons/Clickable'
import { RadioIcon } from './RadioIcon'

type Props<Item> = {
  /** Texts, or records with `itemKey`. */
  items: readonly Item[]
  /** The field that shows as the name of a record. No two records may have the same name. */
  itemKey?: keyof Item
  selected?: Item
  onItemSelected?: (item: Item) => void
  disabled?: boolean
  /** If absent, the options are in a row. */
  orientation?: 'vertical'
  /** The name of the group, for screen readers. */
  label?: string
  style?: StyleProp<ViewStyle>
  itemStyle?: StyleProp<ViewStyle>
}

/** Lets the driver choose one of a few options. */
export function RadioGroup<Item>({
  items,
  itemKey,
  selected,
  onItemSelected,
  disabled = false,
  orientation,
  label,
  style,
  itemStyle,
}: Props<Item>) {
  const nameOf = (item?: Item) => item && String(itemKey ? item[itemKey] : item)
  const given = nameOf(selected)
  const [current, setCurrent] = useState(given)
  useEffect(() => setCurrent(given), [given])

  return (
    <ScrollView
      role="radiogroup"
      aria-label={label}
      horizontal={orientation !== 'vertical'}
      showsHorizontalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      style={[styles.group, style]}
      contentContainerStyle={styles.items}
    >
      {items.map(item => {
        const name = nameOf(item)
        const isSelected = name === current
        return (
          <Clickable
            key={name}
            role="radio"
            aria-checked={isSelected}
            disabled={disabled}
            onDoublePressDelay={50}
            style={[styles.item, itemStyle]}
            onPress={() => {
              setCurrent(name)
              onItemSelected?.(item)
            }}
          >
            <RadioIcon selected={isSelected} />
            <Text style={[styles.name, isSelected && styles.selectedName]}>{name}</Text>
          </Clickable>
        )
      })}
    </ScrollView>
  )
}

const styles = StyleSheet.create({
  group: { flexGrow: 0 },
  items: { gap: SizeScale.size24 },
  item: { flexDirection: 'row', alignItems: 'center', minHeight: touchable(40), gap: SizeScale.size8 },
  name: { color: Colors.BlackColor700, fontFamily: Fonts.name.regular, fontSize: Fonts.size._16px },
  selectedName: { color: Colors.PrimaryColor700 },
})
