import { useEffect, useEffectEvent, useRef, useState } from 'react'
import * as codes from '#/config/codes/paymentCodes'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { EnteredCard } from '#/core/navigation/params/wallet'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { createCardRegistration } from '#/features/payments/cardGateways'
import { partsOf, type TypedCard } from '#/features/payments/cardRegistration'
import { formAt } from '#/features/payments/PaymentEntry'
import { messageOf } from '#/features/payments/paymentService'
import { Strings } from '#/strings/Strings'
import { showErrorToast, showToast } from '#/ui/dialogs/toasts'
import { fieldsOf, masks, validateCard } from './cardForm'

export type AddCardRoute = { key: string; params: RouteParams['AddCard'] }

export function useAddCard({ key, params }: AddCardRoute) {
  const { payment_gateway_id: gatewayId, onCardAdded, cvvDisable } = params
  const [card, setCard] = useState<TypedCard>({
    cardHolder: '',
    nickname: '',
    cardNumber: '',
    expiry: '',
    cvc: '',
  })
  const [isWaiting, setIsWaiting] = useState(false)
  const [isHandedOver, setIsHandedOver] = useState(false)
  const [register] = useState(() => createCardRegistration(gatewayId))
  const entered = useRef<EnteredCard>(undefined)
  /** Set if the driver has left the form himself. The form has told him then what becomes of his card. */
  const hasLeft = useRef(false)
  const fields = fieldsOf(gatewayId, cvvDisable)
  const hasSdkField = gatewayId === codes.PAYMENT_GATEWAY_STRIPE

  function close(): void {
    hasLeft.current = true
    NavigationService.close({ key })
  }

  // For this gateway a payment waits for the card. It must hear that the form has closed, for whatever reason.
  const handBack = useEffectEvent(() => {
    if (gatewayId === codes.PAYMENT_GATEWAY_CXPAY) onCardAdded?.(entered.current)
  })
  useEffect(() => () => handBack(), [])

  function openFac3dsPayment(): void {
    const { title, amount, config, onPaymentDone } = params
    if (!amount || !config) return
    NavigationService.navigate('PaymentWebViewFAC3DS', {
      title,
      amount,
      config,
      card_number: partsOf(card).digits,
      expiry: card.expiry,
      cardHolder: card.cardHolder,
      paymentDone(status, pageKey, transaction_id) {
        close()
        NavigationService.close({ key: pageKey })
        onPaymentDone?.(status, transaction_id)
      },
    })
  }

  async function registerCard(): Promise<void> {
    const { isOpen, expectForm } = formAt(key)
    let isSent = false
    function handOver(): void {
      expectForm()
      isSent = true
      setIsHandedOver(true)
    }
    setIsHandedOver(false)
    setIsWaiting(true)
    try {
      const ending = await register(card, { isOpen, expectForm, handOver })
      const isSavedUnseen = ending?.reloads && !isOpen()
      showToast(ending?.message ?? (isSavedUnseen ? Strings.CardAddedSuccessfully : undefined))
      if (ending?.reloads) onCardAdded?.()
      if (ending) close()
    } catch (failure) {
      // If the form has closed meanwhile, "Something went wrong" would mean nothing to the driver. He then reads the
      // server's own words on a card that was sent to it. On a card that was not sent he reads that it could not be
      // added, unless he took it back himself.
      if (isOpen() || (isSent && typeof failure === 'string')) showErrorToast(messageOf(failure))
      else if (!isSent && !hasLeft.current) showErrorToast(Strings.add_card_error)
      // The card may have been saved though the reply was lost. So the screen beneath loads its list again, until it
      // gets an answer, even after this form has closed.
      onCardAdded?.()
    }
    setIsWaiting(false)
  }

  function submit() {
    const complaint = !hasSdkField && validateCard(card, fields)
    if (complaint) return showToast(Strings[complaint])
    if (gatewayId === codes.PAYMENT_GATEWAY_FAC_3DS) return openFac3dsPayment()
    if (gatewayId !== codes.PAYMENT_GATEWAY_CXPAY) return registerCard()
    const { digits, month, year4 } = partsOf(card)
    entered.current = { cardNo: digits, expMonth: month, expYear: year4, cvv: card.cvc }
    close()
  }

  /** The driver does not want to wait. The list shows that the card is on its way. */
  function goOn(): void {
    close()
    onCardAdded?.()
  }

  const fieldOf = (name: keyof TypedCard) => ({
    value: card[name],
    onChangeText: (typed: string) =>
      setCard(now => ({ ...now, [name]: masks[name]?.(typed, now[name]) ?? typed })),
  })

  return { fields, fieldOf, hasSdkField, isWaiting, isHandedOver, close, goOn, submit }
}
