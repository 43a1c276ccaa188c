/*
 * Asks the server for the tip of one trip and shows it as a card of its own. The reply is reduced
 * to a number before it reaches the component, so the drawing part has just one value to test. A
 * trip without a tip and a failed request look the same here, apart from the toast.
 */
import { useCallback } from 'react'
import { Image, StyleSheet, Text, View } from 'react-native'
import type { Id } from '#/base/ids'
import { NO_DATA_FOUND } from '#/config/codes/Constants'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { toNumber } from '#/live/fare/fareParts'
import { tripApi } from '#/net/clients/tripApi'
import { formatAmount } from '#/rules/amounts'
import { Strings } from '#/strings/Strings'
import { showFailureToast } from '#/ui/dialogs/toasts'
import { type Load, useLoaded } from '#/ui/screen/useLoaded'
import { textStyle } from '#/ui/textStyle'

/** The rider's tip. Draws nothing if there was none. */
export function TipView({ tripId }: { tripId: Id }) {
  // Keeps its identity until `tripId` changes, so a mere redraw does not hand `useLoaded` a new
  // loader.
  const load = useCallback<Load<number>>(
    (onSuccess, onError) =>
      tripApi.getTip(
        { trip_id: tripId },
        reply => onSuccess(toNumber(reply?.tip?.amount)),
        (message, errorCode) => {
          // NO_DATA_FOUND is the ordinary answer for a trip without a tip, so it raises no toast.
          // `onError` is called in both cases, because the load has to end either way.
          if (errorCode !== NO_DATA_FOUND) showFailureToast(message, errorCode)
          onError()
        },
      ),
    [tripId],
  )
  const { data: amount } = useLoaded(load)

  // Covers undefined, while there is no answer or after a failure, as well as a tip of 0.
  if (!amount) return null
  return (
    <View style={styles.card}>
      <View style={styles.line}>
        <Image source={Images.ic_TipIcon} style={styles.icon} />
        <Text style={styles.title}>{Strings.gotTip}</Text>
        <Text style={styles.amount}>{formatAmount(amount)}</Text>
      </View>
      <Text style={styles.thanks}>{Strings.addedTipMsg}</Text>
    </View>
  )
}

const styles = StyleSheet.create({
  card: {
    gap: SizeScale.size8,
    padding: SizeScale.size12,
    borderRadius: SizeScale.size12,
    backgroundColor: Colors.BlackColor100,
  },
  line: { flexDirection: 'row', alignItems: 'center', gap: SizeScale.size8 },
  icon: { width: 24, height: 24 },
  title: { ...textStyle('semibold', 16), flex: 1 },
  amount: {
    ...textStyle('bold', 16),
    padding: SizeScale.size8,
    borderWidth: 1,
    borderColor: Colors.GreenColor800,
    borderRadius: SizeScale.size8,
  },
  thanks: textStyle('regular', 14, Colors.BlackColor700),
})
