/*
 * Presents the outcome of a wallet payment, either as a bottom sheet or as a notification. Both
 * take their wording from the same mapping of status to image and text, so they agree about one
 * payment. The sheet stays unread until its button is pressed, which notes the payment as read,
 * ends the notification topic and closes the dialog.
 */
import { Image, Pressable, StyleSheet, Text, View } from 'react-native'
import { PAYMENT_STATUS_PENDING, PAYMENT_STATUS_SUCCESS } from '#/config/codes/Constants'
import { WalletPaymentType } from '#/config/codes/paymentCodes'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { isLeft, noteRead } from '#/features/payments/keptPayments'
import type { PaymentResult } from '#/features/payments/runningPayments'
import { endTopic, tell } from '#/live/notifications/notices'
import { serverTime } from '#/platform/phoneClock'
import { formatAmount } from '#/rules/amounts'
import { formatDate } from '#/rules/dates'
import { Strings } from '#/strings/Strings'
import { BottomAlertDialog } from '#/ui/dialogs/BottomAlertDialog'
import type { Cover } from '#/ui/dialogs/createLayer'
import { textStyle } from '#/ui/textStyle'

/**
 * Holds keys of Strings, not texts, so the wording is looked up when the sheet is drawn. The const
 * assertion keeps the keys as literal types, which lets them index Strings.
 */
const TYPE_LINES = {
  [WalletPaymentType.TopUpCash]: 'AddedToWallet',
  [WalletPaymentType.TopUpCredit]: 'TopupCreditwallet',
  [WalletPaymentType.Transfer]: 'transfer',
  [WalletPaymentType.Withdraw]: 'withdraw',
} as const

/**
 * The order of the checks matters, as the first match wins. A cash withdrawal that is not left
 * passes all three and gets the withdrawal text; a cash top-up stops at the third.
 */
function pendingText({ type, isCash, transaction_id }: PaymentResult): string {
  // This comes first because it overrides both the cash and the online wording.
  if (isLeft(transaction_id)) return Strings.payment_not_known
  if (!isCash) return Strings.formatString(Strings.Pending_Status, EditionConfig.appDisplayName)
  if (type !== WalletPaymentType.Withdraw) return Strings.CashPending_Status
  return Strings.walletWithdrawRequest ?? Strings.Withdraw_Status
}

/**
 * Any status other than success and pending is shown as failed, so a new status code needs a
 * branch of its own here.
 */
function lookOf(item: PaymentResult) {
  if (item.paymentStatus === PAYMENT_STATUS_SUCCESS)
    return { image: Images.ic_PaymentSuccessImg, text: Strings.Successfully }
  if (item.paymentStatus === PAYMENT_STATUS_PENDING)
    return { image: Images.ic_PaymentPendingImg, text: pendingText(item) }
  return { image: Images.ic_PaymentFailedImg, text: Strings.Failed }
}

function PaymentResultSheet({ item, onPress }: { item: PaymentResult; onPress: () => void }) {
  const { image, text } = lookOf(item)
  // While a payment is pending, its text can be selected for copying and the line about the
  // payment type is left out. A failed payment still shows that line.
  const isPending = item.paymentStatus === PAYMENT_STATUS_PENDING
  return (
    <View style={styles.sheet}>
      <View style={styles.content}>
        <Image source={image} />
        <Text style={styles.amount}>{formatAmount(item.amount)}</Text>
        <Text selectable={isPending} style={styles.status}>
          {text}
        </Text>
        {!isPending && <Text style={styles.detail}>{Strings[TYPE_LINES[item.type]]}</Text>}
        <Text style={styles.detail}>
          {Strings.DateTitleText} {formatDate(serverTime(), 'hh:mm A, DD MMM yyyy')}
        </Text>
      </View>
      <Pressable role="button" style={styles.okay} onPress={onPress}>
        <Text style={styles.okayText}>{Strings.btnOkay}</Text>
      </Pressable>
    </View>
  )
}

/**
 * Shows how a payment went. It counts as read only after OKAY; otherwise the driver sees it again. Returns a function
 * that closes the sheet.
 */
export function showPaymentResult(item: PaymentResult, cover?: Cover): () => void {
  // Uses close before its declaration below. That works because this runs only on a press, when
  // show has already returned.
  function accept(): void {
    noteRead(item)
    endTopic('payment')
    close()
  }
  // The cover is spread first, so it cannot replace the title or the content. Spreading an
  // undefined cover adds nothing.
  const close = BottomAlertDialog.show({
    ...cover,
    title: lookOf(item).text,
    extraView: <PaymentResultSheet item={item} onPress={accept} />,
  })
  // A caller that closes the sheet with this skips noteRead and endTopic, so the payment stays
  // unread.
  return close
}

/**
 * Tells the result by a notification, for a driver who has a job by now. Without `item` the payment is still on its
 * way. The wallet shows him the sheet later.
 */
export const sendPaymentNotice = (title: string, item?: PaymentResult) =>
  tell({
    topic: 'payment',
    title,
    message: item ? `${formatAmount(item.amount)}: ${lookOf(item).text}` : Strings.still_on_its_way,
  })

const styles = StyleSheet.create({
  sheet: { alignSelf: 'stretch' },
  content: { alignItems: 'center', gap: SizeScale.size8, padding: SizeScale.size24 },
  amount: { ...textStyle('bold', 30), marginTop: SizeScale.size8 },
  status: { ...textStyle('semibold', 19), textAlign: 'center' },
  detail: textStyle('regular', 15, Colors.BlackColor700),
  okay: {
    minHeight: SizeScale.size56,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Colors.PrimaryColor700,
  },
  okayText: textStyle('semibold', 17, Colors.Defaultwhite),
})
