import { useFocusEffect, useNavigation } from '@react-navigation/native'
import { useCallback, useEffect, useEffectEvent, useMemo, useState } from 'react'
import { COMMON_USER_TYPE_DRIVER } from '#/config/codes/Constants'
import { WalletPaymentType } from '#/config/codes/paymentCodes'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { payer } from '#/features/payments/paymentService'
import { findUntoldResult, notePaymentTold } from '#/features/payments/runningPayments'
import { findUntoldBooking, noteBookingTold } from '#/features/wallet/bookings'
import { type PaymentResult, showPaymentResult } from '#/features/wallet/PaymentResultSheet'
import { type DriverWallet, type WalletActivity, WalletApi } from '#/net/clients/WalletApi'
import { type PageSource, pageOf, usePagedList } from '#/ui/lists/usePagedList'
import { useLatest } from '#/ui/useLatest'

/** The balances are read with each first page of the history, so that the two always agree. */
function historySource(
  onWallet: (wallet: NonNullable<DriverWallet['wallet']>) => void,
): PageSource<WalletActivity> {
  let latestCall = 0
  return {
    ask({ start, limit }, onSuccess, onError) {
      const askPage = () =>
        WalletApi.getWalletHistoryAPI(
          { user_id: payer().id, user_type: COMMON_USER_TYPE_DRIVER, start, limit },
          page => onSuccess(pageOf(page?.wallet_activities, page?.is_last)),
          onError,
        )
      if (start > 0) return askPage()
      const call = ++latestCall
      return WalletApi.getDriverWalletAPI(
        payer().id,
        reply => {
          if (call !== latestCall) return
          onWallet(reply?.wallet ?? {})
          askPage()
        },
        onError,
      )
    },
  }
}

/** A result that the driver has yet to hear, because its screen was closed or its reply was lost. */
async function findNews(): Promise<{ result: PaymentResult; noteTold(): void } | undefined> {
  const booking = await findUntoldBooking()
  if (booking) return { result: booking, noteTold: noteBookingTold }
  const found = await findUntoldResult()
  if (!found) return undefined
  const { payment, status } = found
  return {
    result: { type: WalletPaymentType.TopUpCash, paymentStatus: status, amount: Number(payment.amount) },
    noteTold: () => notePaymentTold(payment, status),
  }
}

/** News may be late. A driver who has gone on to the form must hear of them there, before he pays again. */
const isAtWallet = () => ['WalletList', 'TopUpWallet'].includes(NavigationService.getScreen()?.name ?? '')

export function useWalletList(params: RouteParams['WalletList']) {
  const [wallet, setWallet] = useState<DriverWallet['wallet']>()
  const history = usePagedList(useMemo(() => historySource(setWallet), []))
  const reload = useLatest(history.reload)

  const [visits] = useState({ count: 0 })
  useFocusEffect(
    useCallback(() => {
      const visit = ++visits.count
      if (visit > 1) reload()
      findNews().then(news => {
        if (!news || visit !== visits.count || !isAtWallet()) return
        news.noteTold()
        showPaymentResult(news.result)
        reload()
      })
    }, [visits, reload]),
  )
  useEffect(
    () => () => {
      // Another wallet that is open by then asks for the news itself.
      visits.count = 0
    },
    [visits],
  )

  const tellOpener = useEffectEvent(() => params?.onWalletBack?.())
  const navigation = useNavigation()
  useEffect(
    () =>
      navigation.addListener('beforeRemove', ({ data }) => data.action.type === 'GO_BACK' && tellOpener()),
    [navigation],
  )

  return {
    history,
    cashBalance: wallet && Number(wallet.wallet_balance ?? 0),
    creditBalance: wallet && Number(wallet.nonrefundable_balance ?? 0),
  }
}
