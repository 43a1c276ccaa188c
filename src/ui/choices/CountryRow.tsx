/*
 * Draws one line of the country list and hands its whole record back when pressed. The component
 * is memoized, so a row is drawn again only if its record or its `onPress` changes; the caller
 * must therefore keep `onPress` stable.
 */
import { memo } from 'react'
import { StyleSheet, Text } from 'react-native'
import type { CountryRecord } from '#/config/look/countries'
import { SizeScale } from '#/config/look/SizeScale'
import { Clickable } from '#/ui/buttons/Clickable'
import { textStyle } from '#/ui/textStyle'

type Props = { item: CountryRecord; onPress: (country: CountryRecord) => void }

/**
 * The list multiplies this height by a row's index to find its offset, so every row must be
 * exactly this high.
 */
export const COUNTRY_ROW_HEIGHT = SizeScale.size64

/** A country with its flag and dial code. */
export const CountryRow = memo(({ item, onPress }: Props) => (
  <Clickable style={styles.row} onPress={() => onPress(item)}>
    {/* An `Image` measures itself, which would make this long list slow. */}
    <img src={item.flag?.uri} alt="" style={flag} />
    <Text numberOfLines={1} style={[styles.text, styles.code]}>
      {item.code}
    </Text>
    <Text numberOfLines={1} style={[styles.text, styles.name]}>
      {item.fullName}
    </Text>
  </Clickable>
))

const flag = { width: SizeScale.size32, height: SizeScale.size32, objectFit: 'contain' } as const

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    height: COUNTRY_ROW_HEIGHT,
    paddingHorizontal: SizeScale.size16,
    gap: SizeScale.size16,
  },
  text: textStyle('regular', 17),
  code: { width: SizeScale.size70, writingDirection: 'ltr' },
  name: { flex: 1 },
})
