/*
 * Draws one row of a summary list, for a job of whichever service, as a button that calls the
 * job's own `onPress`. The fields arrive already brought to one shape, and the service's number
 * chooses the table that turns the status code into a text key. That key picks both the words and
 * the colours of the chip, so the two stay in step. From the store the row takes only whether the
 * company has a second currency.
 */
import { StyleSheet, Text, View } from 'react-native'
import { useSelector } from 'react-redux'
import * as Codes from '#/config/codes/Constants'
import { Colors } from '#/config/look/Colors'
import { SizeScale } from '#/config/look/SizeScale'
import type { State } from '#/core/store/store'
import { PlusWallet } from '#/jobs/JobLists/JobCard'
import { formatAmount, formateAmountByCurrencyExchageRate } from '#/rules/amounts'
import { formatDate, getDateFormat, getTimeFormat } from '#/rules/dates'
import { getPaymentModeText } from '#/rules/tripTexts'
import { Strings } from '#/strings/Strings'
import { Clickable } from '#/ui/buttons/Clickable'
import { textStyle } from '#/ui/textStyle'
import type { SummaryTrip } from './histories'

/**
 * The colours of each status, by the key of its text. The texts are dark, because the middle shades cannot be read on
 * the pale backgrounds.
 */
const chips = {
  Completed: { color: Colors.GreenColor900, backgroundColor: Colors.GreenColor50 },
  delivered: { color: Colors.GreenColor900, backgroundColor: Colors.GreenColor50 },
  Cancelled: { color: Colors.RedColor900, backgroundColor: Colors.RedColor50 },
  returned: { color: Colors.RedColor900, backgroundColor: Colors.RedColor50 },
  replaced: { color: Colors.LightBlueColor900, backgroundColor: Colors.LightBlueColor50 },
  Processing: { color: Colors.BlackColor800, backgroundColor: Colors.YellowColor100 },
}

/**
 * Not each code has an ending, so the type includes `undefined` and makes the reader of a table
 * supply a fallback.
 */
type Endings = Record<number, keyof typeof chips | undefined>

/**
 * Who called an order off is not told: four codes share one text. Add only final statuses, because
 * a code found here wins over `isCalledOff`.
 */
const orderEndings: Endings = {
  [Codes.ORDER_STATUS_DELIVERED]: 'delivered',
  [Codes.ORDER_STATUS_REJECTED]: 'Cancelled',
  [Codes.ORDER_STATUS_DRIVER_CANCELLED]: 'Cancelled',
  [Codes.ORDER_STATUS_USER_CANCELLED]: 'Cancelled',
  [Codes.ORDER_STATUS_ADMIN_CANCELLED]: 'Cancelled',
}

/**
 * Serves each service but food, so trip and parcel codes share one table. If two of them had the
 * same number, the later entry would win.
 */
const tripEndings: Endings = {
  [Codes.STATUS_COMPLETED]: 'Completed',
  [Codes.STATUS_NO_DRIVERS]: 'Cancelled',
  [Codes.STATUS_DRIVER_CANCCELED]: 'Cancelled',
  [Codes.STATUS_RIDE_CANCELED]: 'Cancelled',
  [Codes.STATUS_ADMIN_CENCELED]: 'Cancelled',
  [Codes.PARCEL_STATUS_RETURN_COMPLETE]: 'returned',
  [Codes.PARCEL_STATUS_REPLACE_COMPLETE]: 'replaced',
}

/** One past job: how it was paid, what it cost, when it was requested and how it ended. */
export function SummaryTripRow({ trip_type, ...trip }: SummaryTrip & { trip_type: number }) {
  // Reduced to a boolean inside the selector, so that other changes of the session do not draw the
  // rows again.
  const hasSecondCurrency = useSelector(
    ({ session }: State) => !!session.secondary_company_currency?.currency_code,
  )
  const endings = trip_type === Codes.TRIP_TYPE_FOOD_DELIVERY ? orderEndings : tripEndings
  // The code may come as text, hence `Number`. The table is asked first, then `isCalledOff`, and
  // whatever remains is still under way. An undefined status becomes NaN, which no table holds, so
  // it reads "Processing" too.
  const status = endings[Number(trip.trip_status)] ?? (trip.isCalledOff ? 'Cancelled' : 'Processing')
  return (
    <Clickable style={styles.row} onPress={trip.onPress}>
      <View style={styles.line}>
        <View style={styles.payment}>
          <Text style={styles.main}>{getPaymentModeText(Number(trip.payment_mode))}</Text>
          <PlusWallet walletId={trip.wallet_id} />
        </View>
        <View style={styles.amounts}>
          <Text style={styles.main}>{formatAmount(trip.final_trip_fare)}</Text>
          {trip_type === Codes.TRIP_TYPE_NORMAL && hasSecondCurrency && (
            <Text style={styles.second}>{formateAmountByCurrencyExchageRate(trip.final_trip_fare)}</Text>
          )}
        </View>
      </View>
      <View style={styles.line}>
        <Text style={styles.time}>
          {formatDate(trip.request_time, `${getDateFormat()},${getTimeFormat()}`, false)}
        </Text>
        <Text style={[styles.chip, chips[status]]}>{Strings[status]}</Text>
      </View>
    </Clickable>
  )
}

/**
 * `time` may shrink, so a long date wraps instead of pushing the chip out of its line.
 */
const styles = StyleSheet.create({
  row: {
    gap: SizeScale.size4,
    paddingHorizontal: SizeScale.size16,
    paddingVertical: SizeScale.size12,
    borderBottomWidth: SizeScale.size1,
    borderColor: Colors.BlackColor200,
  },
  line: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: SizeScale.size8 },
  payment: { flexDirection: 'row', alignItems: 'center', gap: SizeScale.size4 },
  amounts: { alignItems: 'flex-end' },
  main: textStyle('medium', 17),
  second: textStyle('regular', 12, Colors.BlackColor700),
  time: { ...textStyle('regular', 14, Colors.BlackColor700), flexShrink: 1 },
  chip: {
    ...textStyle('medium', 13),
    paddingHorizontal: SizeScale.size8,
    paddingVertical: 2,
    borderRadius: 6,
  },
})
