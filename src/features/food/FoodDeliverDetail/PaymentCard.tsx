import { useState } from 'react'
import { Image, StyleSheet, Text } from 'react-native'
import { PAYMENT_MODE } from '#/config/codes/Constants'
import { PAYMENT_CASH, PAYMENT_ONLINE_PAYMENT } from '#/config/codes/paymentCodes'
import { Images } from '#/config/look/Images'
import type { FoodOrder } from '#/core/records/food'
import { orderStyles, Party, Section } from '#/features/food/OrderParts'
import { UnreadAmount } from '#/jobs/TripEnd/UnreadAmount'
import { formatAmount } from '#/rules/amounts'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { Clickable } from '#/ui/buttons/Clickable'
import { Spinner } from '#/ui/Spinner'
import { textStyle } from '#/ui/textStyle'
import type { Payment } from './usePayment'

type Props = { order: FoodOrder; payment: Payment }

/**
 * If the amount could not be loaded, the card must not show that there is nothing to collect. It also shows no amount
 * for an online payment that the customer has not made yet.
 */
function Amount({ order, payment: { cash, isUnread, mode, paymentDone, stillMissing } }: Props) {
  if (mode === PAYMENT_ONLINE_PAYMENT && !paymentDone)
    return <Text style={styles.amount}>{Strings.not_paid_yet}</Text>
  if (stillMissing) return <Text style={styles.amount}>{formatAmount(stillMissing)}</Text>
  if (isUnread && cash.status === 'loading') return <Spinner style={styles.waiting} />
  if (isUnread)
    return (
      <UnreadAmount
        label={mode === PAYMENT_CASH ? Strings.Collect_Cash : PAYMENT_MODE(mode)}
        unread={Strings.FareCash}
        onRetry={cash.reload}
      />
    )
  return <Text style={styles.amount}>{formatAmount(cash.data ?? order.est_fare)}</Text>
}

/** Shows what the customer has to pay at the door, and whether he has paid it. */
export function PaymentCard({ order, payment }: Props) {
  const { mode, paymentDone, collectCash } = payment
  const [isOpen, setIsOpen] = useState(true)
  const isCash = mode === PAYMENT_CASH
  const line = isCash && !paymentDone ? Strings.Collect_from_customer : PAYMENT_MODE(mode)
  return (
    <Section>
      <Clickable aria-expanded={isOpen} onDoublePressDelay={300} onPress={() => setIsOpen(!isOpen)}>
        <Party
          picture={order.vendor?.logo}
          name={order.vendor?.title}
          detail={isCash && paymentDone ? Strings.payment_done : line}
        >
          <Image
            source={isOpen ? Images.ic_DownBlackArrowIcon : Images.ic_UpBlackArrowIcon}
            style={orderStyles.icon}
          />
        </Party>
      </Clickable>
      {isOpen && (
        <>
          <Amount order={order} payment={payment} />
          <Text style={[orderStyles.text, styles.centred]}>
            {collectCash ? Strings.btnCashCollected : line}
          </Text>
          {isCash && !paymentDone && (
            <Button
              title={Strings.Collect_Cash}
              disabled={!payment.reachedAtLocation}
              onPress={payment.onCollectCashClicked}
            />
          )}
        </>
      )}
    </Section>
  )
}

const styles = StyleSheet.create({
  waiting: { height: 40 },
  amount: { ...textStyle('bold', 32), textAlign: 'center' },
  centred: { textAlign: 'center' },
})
