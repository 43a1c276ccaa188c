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
  /** Whoever leaves the form himself has read what becomes of his card. */
  const hasLeft = useRef(false)
  const fields = fieldsOf(gatewayId, cvvDisable)
  const hasSdkField = gatewayId === codes.PAYMENT_GATEWAY_STRIPE

  function close(): void {
    hasLeft.current = true
    NavigationService.close({ key })
  }

  // The payment that waits for this card must hear of the form's end, however that comes.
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
    let isTaken = false
    function handOver(): void {
      expectForm()
      isTaken = true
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
      // Of a form that he has left, "Something went wrong" would tell him nothing, nor any word on a card that he has taken back.
      if (isOpen() || (isTaken && typeof failure === 'string')) showErrorToast(messageOf(failure))
      else if (!isTaken && !hasLeft.current) showErrorToast(Strings.add_card_error)
      // The card may have been saved unheard. The opener's list asks until it is answered, also once this form has closed.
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

  /** He does not wait any longer. The list shows that the card is on its way. */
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
