import type { PaymentStatus } from '#/config/codes/Constants'
import type { WalletPaymentType } from '#/config/codes/paymentCodes'
import type { FacConfig, PageParams } from './payments'

/** A typed card that is handed back instead of being registered. */
export type EnteredCard = { cardNo: string; expMonth: string; expYear: string; cvv: string }

export type WalletParams = {
  WalletList: { onWalletBack?: () => void } | undefined
  TopUpWallet: {
    type: WalletPaymentType
    onDone?: (status: PaymentStatus) => void
  }
  AddCard: Partial<PageParams> & {
    payment_gateway_id: number
    onCardAdded?: (card?: EnteredCard) => void
    cvvDisable?: boolean
    config?: FacConfig
  }
  AddMoneyWallet: undefined
}
