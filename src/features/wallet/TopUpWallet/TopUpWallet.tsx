/*
 * Lays out the amount form that the wallet operations share; the operation type from the route
 * picks the title, label and wallet card. The typed text, balances and progress come from
 * useTopUpWallet, which also supplies the handlers. The text flows back into the exchange rate
 * line and into the check that enables the button. While a payment is being handled, the
 * surrounding Waiting takes over, and its message depends on whether the payment is under way.
 */
import { useState } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { useSelector } from 'react-redux'
import { WalletPaymentType } from '#/config/codes/paymentCodes'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { Colors } from '#/config/look/Colors'
import { SizeScale } from '#/config/look/SizeScale'
import type { State } from '#/core/store/store'
import { Waiting } from '#/features/payments/Waiting'
import { WalletCard } from '#/features/wallet/WalletCard'
import { formatAmount, formateAmountByExchageRate } from '#/rules/amounts'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { CommonStyle } from '#/ui/CommonStyle'
import { CustomTextInput } from '#/ui/inputs/CustomTextInput'
import { backHeader } from '#/ui/screen/backHeader'
import { LoadFailed } from '#/ui/screen/LoadFailed'
import { MainContainer } from '#/ui/screen/MainContainer'
import { ScrollContainer } from '#/ui/screen/ScrollContainer'
import { textStyle } from '#/ui/textStyle'
import { PaymentOptionComponent } from './PaymentOptionComponent'
import { TITLES, type TopUpRoute, useTopUpWallet } from './useTopUpWallet'

/**
 * Must have an entry for each operation type, since the form looks up its label here without a
 * fallback.
 */
const LABELS = {
  [WalletPaymentType.TopUpCash]: 'TopUpAmount',
  [WalletPaymentType.TopUpCredit]: 'TopUpAmountToBeTransfer',
  [WalletPaymentType.Transfer]: 'TopUpAmountPlaceHolder',
  [WalletPaymentType.Withdraw]: 'TopUpAmountPlaceHolder',
} as const

/**
 * Shows what the typed amount is worth in the second currency, or the rate for one unit as long as
 * there is no usable amount.
 */
function ExchangeRate({ amount }: { amount: string }) {
  const symbol = useSelector(
    ({ session }: State) => session.company?.currency_symbol ?? session.company?.company_currency,
  )
  const second = useSelector(({ session }: State) => session.secondary_company_currency)
  // Companies without a second currency see no rate. This return has to stay below both selectors,
  // because React needs the same hooks to run on every render.
  if (!second) return null
  // An empty field and any text that begins with 0 count as 1. So "" and "0.5" both give 1.00,
  // while "25" gives 25.00.
  const base = amount === '' || amount.startsWith('0') ? 1 : Number(amount)
  return (
    <Text style={styles.note}>
      {Strings.formatString(
        Strings.exchangeRate,
        symbol ?? '',
        base.toFixed(2),
        second.currency_code,
        formateAmountByExchageRate(base),
      )}
    </Text>
  )
}

/** The form of a top-up, a withdrawal, or a transfer to the credit wallet. */
export function TopUpWallet({ route }: { route: TopUpRoute }) {
  const { type } = route.params
  // The amount stays a string, just as the field shows it, and is turned into a number only where
  // one is needed.
  const { text, options, close, onTextChanged, addMoneyClicked, ...form } = useTopUpWallet(route)
  const [isExplained, setIsExplained] = useState(false)
  const isToCredit = type === WalletPaymentType.TopUpCredit
  const title = Strings[TITLES[type]]
  // Header, back and go-on all share one close handler, so leaving takes the same path everywhere.
  // The button tests for "not greater than 0" so that NaN disables it too: "" becomes 0 and
  // "1.2.3" becomes NaN, and both fail. An unknown cash balance shows a dash, whereas a balance of
  // 0 is formatted as an amount.
  return (
    <Waiting
      isWaiting={form.isWaiting}
      message={form.isUnderWay ? Strings.wallet_will_tell : Strings.nothing_paid_yet}
      onBack={close}
      onGoOn={close}
    >
      <MainContainer header={backHeader(title, close)}>
        <ScrollContainer>
          <View style={styles.form}>
            <WalletCard
              kind={isToCredit ? 'credit' : 'cash'}
              balance={form.walletBalance}
              isExplained={isExplained}
              onLearnMore={() => setIsExplained(!isExplained)}
            />
            {form.retryBalance && <LoadFailed onRetry={form.retryBalance} />}
            <CustomTextInput
              label={Strings[LABELS[type]]}
              inputType="numeric"
              maxLength={8}
              value={text}
              onChangeText={onTextChanged}
            />
            <ExchangeRate amount={text} />
            <PaymentOptionComponent options={options} />
            {type === WalletPaymentType.TopUpCash && EditionConfig.displayPaymentMessage && (
              <Text style={[styles.note, styles.centred]}>{Strings.paymentMessage}</Text>
            )}
          </View>
        </ScrollContainer>
        <View style={CommonStyle.footStyle}>
          <Button
            title={Strings.btndone}
            disabled={!(Number(text) > 0) || form.isUnsure}
            onPress={addMoneyClicked}
          />
          {isToCredit && (
            <Text style={[styles.cash, styles.centred]}>
              {Strings.CashWallet} : {form.cashBalance === undefined ? '–' : formatAmount(form.cashBalance)}
            </Text>
          )}
        </View>
      </MainContainer>
    </Waiting>
  )
}

const styles = StyleSheet.create({
  form: { gap: SizeScale.size12, padding: SizeScale.size16 },
  note: textStyle('regular', 14, Colors.BlackColor700),
  centred: { textAlign: 'center' },
  cash: textStyle('bold', 16),
})
