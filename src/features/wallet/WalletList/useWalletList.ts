/*
 * Supplies a driver's wallet screen with its paged history and two balances. A request from the
 * start asks for the wallet, stores it, and only then asks for the page; later pages are asked for
 * alone. The same reload serves useOnReturn and usePaymentNews, so requests may overlap.
 */
import { useNavigation } from '@react-navigation/native'
import { useEffect, useEffectEvent, useMemo, useState } from 'react'
import { COMMON_USER_TYPE_DRIVER } from '#/config/codes/Constants'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { payer } from '#/features/payments/paymentService'
import { usePaymentNews } from '#/features/wallet/usePaymentNews'
import { type DriverWallet, type WalletActivity, WalletApi } from '#/net/clients/WalletApi'
import { type PageSource, pageOf, usePagedList } from '#/ui/lists/usePagedList'
import { useOnReturn } from '#/ui/screen/useOnReturn'

/** The balances are loaded together with the first page of the history, so that the two always agree. */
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
          // If a second reload starts before the first has its wallet, reply 1 finds latestCall at
          // 2 and is dropped, so it neither overwrites newer balances nor asks for a page.
          if (call !== latestCall) return
          // The empty object marks a reply without a wallet as loaded: both balances then become
          // 0, while before any reply they are undefined.
          onWallet(reply?.wallet ?? {})
          askPage()
        },
        onError,
      )
    },
    // The number alone is not enough: a fee may have the same one as its payment.
    idOf: ({ txn_number, topup_date, description, amount }) =>
      JSON.stringify([txn_number, topup_date, description, amount]),
  }
}

export function useWalletList(params: RouteParams['WalletList']) {
  const [wallet, setWallet] = useState<DriverWallet['wallet']>()
  // The source must outlive a render, because its closure holds the call count.
  const history = usePagedList(useMemo(() => historySource(setWallet), []))
  useOnReturn(history.reload)
  usePaymentNews({ onNews: history.reload })

  // Reads the current params when it runs, so the listener need not be renewed for them.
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
