/*
 * Shows a day and month in a text field that cannot be typed into, and opens the date picker when
 * the field or its icon is pressed. The confirmed day is kept in the component's own state, from
 * which the next opening starts, and is then passed to the caller.
 */
import { useState } from 'react'
import type { StyleProp, ViewStyle } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { serverTime } from '#/platform/phoneClock'
import { formatDate } from '#/rules/dates'
import { CustomTextInput } from './CustomTextInput'
import { pickDate } from './DatePicker'

type Props = {
  label: string
  /** The date at first. Later changes of this prop have no effect. */
  defaultDate?: Date
  minimumDate?: Date
  maximumDate?: Date
  onDateChange?: (date: Date) => void
  textFieldStyle?: StyleProp<ViewStyle>
}

/** A field that shows a day and opens the date picker. */
export function FloatingDatePicker({ label, defaultDate, minimumDate, maximumDate, ...props }: Props) {
  const [date, setDate] = useState(defaultDate)
  const onConfirm = (chosen: Date) => {
    setDate(chosen)
    props.onDateChange?.(chosen)
  }
  const open = () => pickDate({ title: label, date, minimumDate, maximumDate, onConfirm })

  // Without a date the field shows the current day, but that day is not chosen: `onDateChange` is
  // called only when the driver confirms.
  return (
    <CustomTextInput
      label={label}
      value={formatDate(date ?? serverTime(), 'DD MMM', false)}
      editable={false}
      textColor={Colors.Defaultblack}
      rightIcon={Images.ic_CalendarBlackIcon}
      rightIconLabel={label}
      style={props.textFieldStyle}
      onPress={open}
      onRightClick={open}
    />
  )
}
