/*
 * Shows the cash and credit wallets above the list of wallet activity. A hook supplies the history
 * and both balances; the screen hands the history to the paged list and the balances to the cards
 * in the list's header. The buttons on the cards open the same form screen, with a payment type
 * that tells it what to do. Which card is unfolded is the one piece of state held here.
 */
import { useState } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { PAYMENT_GATEWAY_SAFARICOM, WalletPaymentType } from '#/config/codes/paymentCodes'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { Colors } from '#/config/look/Colors'
import { SizeScale } from '#/config/look/SizeScale'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { WalletCard, type WalletKind } from '#/features/wallet/WalletCard'
import type { WalletActivity } from '#/net/clients/WalletApi'
import { formatAmount } from '#/rules/amounts'
import { getPaymentConstants } from '#/rules/companyOffers'
import { formatDate } from '#/rules/dates'
import { getWalletStatus, getWalletStatusColor } from '#/rules/walletTexts'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { PagedList } from '#/ui/lists/PagedList'
import { SectionTitle } from '#/ui/SectionTitle'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { textStyle } from '#/ui/textStyle'
import { useWalletList } from './useWalletList'

/**
 * The left column takes the spare width, so a long description wraps there instead of pushing the
 * amount and the status out of the row.
 */
const WalletHistoryRow = ({ description, txn_number, topup_date, amount, status }: WalletActivity) => (
  <View style={styles.row}>
    <View style={styles.what}>
      <Text style={styles.description}>{description}</Text>
      <Text style={styles.detail}>#{txn_number}</Text>
      <Text style={styles.detail}>{formatDate(topup_date, "dddd, DD MMM'YY")}</Text>
    </View>
    <View style={styles.figures}>
      <Text style={styles.amount}>{formatAmount(amount)}</Text>
      {/* The colours of the statuses are too pale for text, so each colours a dot. */}
      <View style={styles.status}>
        <View style={[styles.dot, { backgroundColor: getWalletStatusColor(status) }]} />
        <Text style={styles.detail}>{getWalletStatus(status)}</Text>
      </View>
    </View>
  </View>
)

/**
 * Either balance may be undefined, and is passed on like that so that the card can show a dash
 * rather than a zero.
 */
function Wallets({ cashBalance, creditBalance }: { cashBalance?: number; creditBalance?: number }) {
  // One value for both cards, so at most one explanation is open at a time; undefined means that
  // both are folded.
  const [explained, setExplained] = useState<WalletKind>()
  // Builds the props that both cards have in common; the balance and the buttons are added at each
  // card.
  const card = (kind: WalletKind) => ({
    kind,
    isExplained: explained === kind,
    // With 'cash' open, a press on the credit card stores 'credit', which folds the cash card too.
    // A second press on the credit card stores undefined.
    onLearnMore: () => setExplained(explained === kind ? undefined : kind),
  })
  // Returns a press handler, so calling it while drawing does not navigate yet. The type decides
  // the title, the balance and the flow of the form.
  const open = (type: WalletPaymentType) => () => NavigationService.push('TopUpWallet', { type })
  // Either the edition allows withdrawals, or Safaricom is among the payment gateways. Without a
  // gateway list the result is undefined, which React draws as nothing, and the top-up button then
  // fills the whole row.
  const canWithdraw =
    EditionConfig.withdrawEnabled ||
    getPaymentConstants().payment_gateway_id?.includes(PAYMENT_GATEWAY_SAFARICOM)
  return (
    <View style={styles.head}>
      <WalletCard {...card('cash')} balance={cashBalance}>
        <View style={styles.buttons}>
          <Button title={Strings.Topup} style={styles.button} onPress={open(WalletPaymentType.TopUpCash)} />
          {canWithdraw && (
            <Button
              bordered
              title={Strings.withdraw}
              style={styles.button}
              onPress={open(WalletPaymentType.Withdraw)}
            />
          )}
        </View>
      </WalletCard>
      <WalletCard {...card('credit')} balance={creditBalance}>
        <View style={[styles.buttons, styles.band]}>
          <Button
            bordered
            title={Strings.transferCredit}
            style={styles.button}
            onPress={open(WalletPaymentType.TopUpCredit)}
          />
        </View>
      </WalletCard>
    </View>
  )
}

/** The driver's two wallets, and the money that has come in and gone out. */
export function WalletList({ route }: { route: { params?: RouteParams['WalletList'] } }) {
  // What remains beside the history is spread onto the two cards, so the names the hook returns
  // must match the props of Wallets.
  const { history, ...balances } = useWalletList(route.params)
  return (
    <MainContainer header={backHeader(Strings.Wallet)}>
      <PagedList
        list={history}
        empty={{ message: Strings.Error_4001 }}
        showsVerticalScrollIndicator={false}
        ListHeaderComponent={
          <>
            <Wallets {...balances} />
            <SectionTitle title={Strings.HistoryHeaderTitle} />
          </>
        }
        renderItem={({ item }) => <WalletHistoryRow {...item} />}
      />
    </MainContainer>
  )
}

/**
 * Buttons with flex 1 share their row equally, and a lone button takes all of it.
 */
const styles = StyleSheet.create({
  head: { gap: SizeScale.size16, padding: SizeScale.size16 },
  buttons: { flexDirection: 'row', gap: SizeScale.size12, marginTop: SizeScale.size12 },
  band: { backgroundColor: Colors.Defaultwhite },
  button: { flex: 1 },
  row: {
    flexDirection: 'row',
    gap: SizeScale.size16,
    marginHorizontal: SizeScale.size16,
    paddingVertical: SizeScale.size12,
    borderBottomWidth: 1,
    borderColor: Colors.BlackColor200,
  },
  what: { flex: 1, gap: 2 },
  figures: { alignItems: 'flex-end', gap: 2 },
  description: textStyle('medium', 16),
  amount: textStyle('semibold', 16),
  detail: textStyle('regular', 14, Colors.BlackColor700),
  status: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  dot: { width: 10, height: 10, borderRadius: 5 },
})
