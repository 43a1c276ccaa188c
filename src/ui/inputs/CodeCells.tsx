import { useState } from 'react'
import { StyleSheet, Text, TextInput, type TextInputSelectionChangeEvent, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import { SizeScale } from '#/config/look/SizeScale'
import { withPlainDigits } from './inputFilters'

type Props = {
  /** The name of the field, for screen readers. */
  label: string
  code: string
  onChangeCode: (code: string) => void
  autoFocus?: boolean
  /** Called when the driver presses the Enter key. */
  onSubmit?: () => void
}

const LENGTH = 4

// react-native's types do not know `dir`.
const leftToRight = { dir: 'ltr' }

/**
 * A short code with one cell for each character. It is a single invisible field above all cells. So the phone can suggest
 * the whole code from a message, and the driver can paste or delete all of it at once.
 */
export function CodeCells({ label, code, autoFocus, onChangeCode, onSubmit }: Props) {
  const [isFocused, setIsFocused] = useState(false)
  const [caret, setCaret] = useState<{ start: number; end: number }>()
  const isFull = code.length >= LENGTH

  /**
   * Keeps the cursor behind the last character. It is invisible, so a touch or an arrow key must not leave it between two
   * characters.
   */
  function keepCaretAtEnd({ nativeEvent: { selection } }: TextInputSelectionChangeEvent): void {
    const isAstray = selection.start === selection.end && selection.end < code.length
    setCaret(isAstray ? { start: code.length, end: code.length } : undefined)
  }

  return (
    <View {...leftToRight} style={styles.row}>
      {Array.from({ length: LENGTH }, (_, place) => (
        <View
          // biome-ignore lint/suspicious/noArrayIndexKey: a cell is its place
          key={place}
          aria-hidden
          style={[styles.cell, isFocused && (isFull || place === code.length) && styles.nextCell]}
        >
          <Text style={styles.character}>{code[place]}</Text>
        </View>
      ))}
      <TextInput
        autoFocus={autoFocus}
        aria-label={label}
        value={code}
        autoComplete="one-time-code"
        autoCapitalize="none"
        autoCorrect={false}
        inputMode="numeric"
        selectTextOnFocus={isFull}
        selection={caret}
        style={styles.field}
        onSelectionChange={keepCaretAtEnd}
        onSubmitEditing={onSubmit}
        onFocus={() => setIsFocused(true)}
        onBlur={() => setIsFocused(false)}
        onChangeText={text => onChangeCode(withPlainDigits(text).replace(/\s/g, '').slice(0, LENGTH))}
      />
    </View>
  )
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignSelf: 'center', gap: SizeScale.size16 },
  cell: {
    width: SizeScale.size56,
    height: SizeScale.size56,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: Colors.BlackColor400,
    borderRadius: SizeScale.size8,
  },
  nextCell: { borderWidth: 2, borderColor: Colors.PrimaryColor700 },
  character: { color: Colors.BlackColor900, fontFamily: Fonts.name.semibold, fontSize: Fonts.size._24px },
  field: { position: 'absolute', top: 0, bottom: 0, start: 0, end: 0, opacity: 0 },
})
