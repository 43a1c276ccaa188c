import dayjs from 'dayjs'
import { type CSSProperties, useState } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import { SizeScale } from '#/config/look/SizeScale'
import { serverTime } from '#/platform/phoneClock'
import { formatDateForceEn } from '#/rules/dates'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { BottomAlertDialog } from '#/ui/dialogs/BottomAlertDialog'
import { textStyle } from '#/ui/textStyle'

type Options = {
  title: string
  /** The day that is chosen at first; today if absent. The result has the same time of day. */
  date?: Date
  minimumDate?: Date
  maximumDate?: Date
  onConfirm: (date: Date) => void
}

const dayOf = (date: Date | undefined) => formatDateForceEn(date, 'YYYY-MM-DD', false)

function DatePicker({ title, date, minimumDate, maximumDate, onConfirm }: Options & { date: Date }) {
  const [day, setDay] = useState(dayOf(date))
  const [min, max] = [dayOf(minimumDate), dayOf(maximumDate)]
  // The driver can also type a date, which may be too early or too late, or have a year of five digits.
  const isOffered = day.length === 10 && day >= min && (!max || day <= max)

  function confirm() {
    const chosen = dayjs(day)
    const moved = new Date(date)
    moved.setFullYear(chosen.year(), chosen.month(), chosen.date())
    BottomAlertDialog.hide()
    onConfirm(moved)
  }

  return (
    <View style={styles.sheet}>
      <Text role="heading" style={styles.title}>
        {title}
      </Text>
      <input
        type="date"
        required
        aria-label={title}
        aria-invalid={!isOffered}
        value={day}
        min={min}
        max={max}
        style={fieldStyle}
        onChange={event => setDay(event.target.value)}
      />
      <View style={styles.buttons}>
        <Button bordered title={Strings.btnCANCEL} style={styles.button} onPress={BottomAlertDialog.hide} />
        <Button title={Strings.confirm} disabled={!isOffered} style={styles.button} onPress={confirm} />
      </View>
    </View>
  )
}

let openings = 0

/** Lets the driver choose a day in the phone's own calendar. */
export function pickDate({ date = new Date(serverTime()), ...options }: Options): void {
  BottomAlertDialog.show({
    title: options.title,
    cancelable: true,
    // With a new key, this picker does not take over the day of an earlier one that is still closing.
    extraView: <DatePicker key={++openings} date={date} {...options} />,
  })
}

const fieldStyle: CSSProperties = {
  boxSizing: 'border-box',
  width: '100%',
  padding: SizeScale.size16,
  border: `1px solid ${Colors.BlackColor600}`,
  borderRadius: 8,
  background: 'none',
  color: Colors.BlackColor900,
  fontFamily: Fonts.name.regular,
  fontSize: 20,
}

const styles = StyleSheet.create({
  sheet: { alignSelf: 'stretch', padding: SizeScale.size24, gap: SizeScale.size24 },
  title: textStyle('semibold', 20),
  buttons: { flexDirection: 'row', gap: SizeScale.size16 },
  button: { flex: 1 },
})
