/*
 * Offers three fixed ranges of days and one custom range, and hands the confirmed one to `onDone`.
 * `choicesAt` builds the options from the current moment, and `useFilter` holds them as state
 * together with the id of the selected one. The two date pickers show only for the custom option
 * and write their dates into that option. Nothing leaves the screen until `finish` has checked the
 * order of the dates and widened them to whole days.
 */
import dayjs from 'dayjs'
import { useState } from 'react'
import { Image, StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { DateRangeChoice } from '#/core/navigation/params/shell'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { serverTime } from '#/platform/phoneClock'
import { formatDate } from '#/rules/dates'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { Clickable } from '#/ui/buttons/Clickable'
import { showErrorToast } from '#/ui/dialogs/toasts'
import { FormBody } from '#/ui/forms/FormBody'
import { FloatingDatePicker } from '#/ui/inputs/FloatingDatePicker'
import { closeHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { WarpperComponent } from '#/ui/screen/WarpperComponent'
import { textStyle } from '#/ui/textStyle'

type Params = RouteParams['Filter']

/**
 * The option that is selected if the screen is opened without a filter.
 */
const TODAY = 1
/**
 * The only option whose dates the driver can change. Its id also decides whether the pickers are
 * shown and how the subtitle is written.
 */
const CUSTOM = 4

/**
 * Several dates are joined with a dash; a single date stands alone, as for today.
 */
const written = (pattern: string, ...dates: Date[]) =>
  dates.map(date => formatDate(date, pattern, false)).join(' - ')

/**
 * The dates still carry the time of day of `now`; `finish` rounds them.
 */
function choicesAt(now: Date): DateRangeChoice[] {
  const ago = (days: number) => dayjs(now).subtract(days, 'day').toDate()
  // The range ends yesterday, so today is not counted. On 10 March, `last(7)` runs from 3 March to
  // 9 March, which is seven days.
  const last = (days: number) => ({
    subTitle: written('DD MMM YY', ago(days), ago(1)),
    startDate: ago(days),
    endDate: ago(1),
  })
  return [
    { id: TODAY, title: Strings.Today, subTitle: written('DD MMM YY', now), startDate: now, endDate: now },
    { id: 2, title: Strings.Last7Days, ...last(7) },
    { id: 3, title: Strings.Last30Days, ...last(30) },
    {
      id: CUSTOM,
      title: Strings.CustomRange,
      subTitle: Strings.SelectcustomRange,
      startDate: ago(30),
      endDate: now,
    },
  ]
}

/**
 * Without params nothing is preselected but today, and confirming merely goes back.
 */
function useFilter({ filter, onDone }: Params = {}) {
  const [selectedId, setSelectedId] = useState(filter?.id ?? TODAY)
  // Built once, when the screen mounts, so the ranges do not move while it is open. If a filter is
  // passed in, its dates replace those of the option with the same id, and a custom range
  // reappears as it was chosen.
  const [choices, setChoices] = useState(() =>
    choicesAt(new Date(serverTime())).map(choice =>
      choice.id === filter?.id ? { ...choice, startDate: filter.startDate, endDate: filter.endDate } : choice,
    ),
  )

  function finish() {
    const choice = choices.find(({ id }) => id === selectedId)
    // An id that came in with the filter and belongs to no option ends here, and the screen stays
    // open.
    if (!choice) return
    // After the toast the screen stays open with the dates unchanged, so the driver can correct
    // them.
    if (choice.startDate > choice.endDate) return showErrorToast(Strings.start_date_validation_msg)
    const startDate = dayjs(choice.startDate).startOf('day').toDate()
    // `endOf('day')` gives 23:59:59.999, and the milliseconds are then cut to give 23:59:59.000.
    const endDate = dayjs(choice.endDate).endOf('day').millisecond(0).toDate()
    // The custom option's own subtitle is only a prompt, so its text is written from the chosen
    // dates, for example "09 Feb - 09 Feb". The fixed ranges keep the text they were shown with.
    const subTitle = choice.id === CUSTOM ? written('DD MMM', startDate, endDate) : choice.subTitle
    onDone?.({ ...choice, subTitle, startDate, endDate })
    NavigationService.goBack()
  }

  // Merges only the date that is given, so a change of the start leaves the end alone. It works on
  // the latest state, so two changes in a row do not overwrite each other.
  const changeCustom = (dates: Partial<DateRangeChoice>) =>
    setChoices(before => before.map(choice => (choice.id === CUSTOM ? { ...choice, ...dates } : choice)))

  return { choices, selectedId, setSelectedId, changeCustom, finish }
}

/** Lets the driver pick a range of days. Nothing opens it. */
export const Filter = WarpperComponent(({ route }: { route: { params?: Params } }) => {
  const { choices, selectedId, setSelectedId, changeCustom, finish } = useFilter(route.params)
  // `choicesAt` puts the custom option into the list each time, so this finds it.
  const custom = choices.find(({ id }) => id === CUSTOM)
  return (
    <MainContainer header={closeHeader(Strings.Filter)}>
      <FormBody button={<Button title={Strings.btnContinue} onPress={finish} />}>
        <View role="radiogroup" aria-label={Strings.Filter}>
          {choices.map(({ id, title, subTitle }) => (
            <Clickable
              key={id}
              role="radio"
              aria-checked={id === selectedId}
              onDoublePressDelay={50}
              style={styles.row}
              onPress={() => setSelectedId(id)}
            >
              <View style={styles.share}>
                <Text style={styles.title}>{title}</Text>
                <Text style={styles.subTitle}>{subTitle}</Text>
              </View>
              {id === selectedId && <Image source={Images.ic_CheckMarkBlueIcon} />}
            </Clickable>
          ))}
        </View>
        {selectedId === CUSTOM && (
          <View style={styles.row}>
            <View style={styles.share}>
              <FloatingDatePicker
                label={Strings.StartDate}
                defaultDate={custom?.startDate}
                maximumDate={new Date(serverTime())}
                onDateChange={startDate => changeCustom({ startDate })}
              />
            </View>
            <View style={styles.share}>
              <FloatingDatePicker
                label={Strings.EndDate}
                defaultDate={custom?.endDate}
                minimumDate={custom?.startDate}
                maximumDate={new Date(serverTime())}
                onDateChange={endDate => changeCustom({ endDate })}
              />
            </View>
          </View>
        )}
      </FormBody>
    </MainContainer>
  )
})

/**
 * `share` divides a row: the text takes the space beside the check mark, and the two date pickers
 * get equal halves.
 */
const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: SizeScale.size16,
    paddingVertical: SizeScale.size12,
  },
  share: { flex: 1, gap: SizeScale.size4 },
  title: textStyle('medium', 17),
  subTitle: textStyle('regular', 15, Colors.BlackColor600),
})
