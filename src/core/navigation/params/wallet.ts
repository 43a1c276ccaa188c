import type { PaymentStatus } from '#/config/codes/Constants'
import type { WalletPaymentType } from '#/config/codes/paymentCodes'
import type { FacConfig, PageParams } from './payments'

/** A card as the driver has typed it. It is handed to the caller and not registered with a gateway. */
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
