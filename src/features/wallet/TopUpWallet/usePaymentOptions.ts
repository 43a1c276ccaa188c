import { useEffect, useEffectEvent, useState } from 'react'
import * as codes from '#/config/codes/paymentCodes'
import { NavigationService } from '#/core/navigation/NavigationService'
import { type CardGateway, cardGateways, type SavedCard, savingAt } from '#/features/payments/cardGateways'
import { directGateways } from '#/features/payments/directGateways'
import { messageOf } from '#/features/payments/paymentService'
import { isRefusal, orNothing } from '#/net/request/answerOf'
import { getPaymentConstants } from '#/rules/companyOffers'
import { Strings } from '#/strings/Strings'
import { confirm } from '#/ui/dialogs/confirm'
import { showErrorToast, showToast } from '#/ui/dialogs/toasts'
import { createTurns } from '#/ui/turns'

/** One way to pay. `place` is its index in the edition's lists of gateways. */
type Entry = { place: number; id: number; type: number; name: string }

export type PaymentOption = Entry &
  SavedCard & {
    /**
     * Identifies the row. It is the entry's place, whatever the row shows. If a gateway stores several cards, each card
     * has a key of its own instead.
     */
    key: string
    kind: 'plain' | 'card' | 'loading' | 'failed' | 'add card'
    isVerified?: boolean
    /** The driver must type the card's security code before he pays. */
    cvv?: boolean
  }

const { PAYMENT_CASH, PAYMENT_GATEWAY_TYPE_OTHER: DIRECT, WalletPaymentType } = codes
const ONLINE_TYPES = [codes.PAYMENT_GATEWAY_TYPE_WEB_VIEW_BASED, codes.PAYMENT_GATEWAY_TYPE_NATIVE, DIRECT]

const cardGatewayOf = ({ id, type }: Entry) => (type === DIRECT ? cardGateways[id] : undefined)
const checkOf = ({ id, type }: Entry) => (type === DIRECT ? directGateways[id]?.isVerified : undefined)

const rowOf = (entry: Entry, kind: PaymentOption['kind']): PaymentOption => ({
  ...entry,
  key: String(entry.place),
  kind,
  title: entry.name,
})

function entriesFor(operation: codes.WalletPaymentType): Entry[] {
  const isWithdrawal = operation === WalletPaymentType.Withdraw
  if (!isWithdrawal && operation !== WalletPaymentType.TopUpCash) return []
  const {
    payment_gateway_type: types = [],
    payment_gateway_id: ids = [],
    payment_gateway_names: names = [],
  } = getPaymentConstants()
  const showOnlinePayments = !isWithdrawal || ids.includes(codes.PAYMENT_GATEWAY_SAFARICOM)
  const cash = (!isWithdrawal && Strings.bankTransfer) || Strings.Cash
  const entries = types.flatMap((type, place) => {
    if (type === PAYMENT_CASH) return [{ place, type, id: PAYMENT_CASH, name: cash }]
    const isOffered = showOnlinePayments && ONLINE_TYPES.includes(type)
    return isOffered ? [{ place, type, id: ids[place] ?? 0, name: names[place] ?? '' }] : []
  })
  return entries.toSorted((a, b) => Number(comesLast(a)) - Number(comesLast(b)))
}

/** This gateway's cards come last in the list, and only once they have loaded. */
const comesLast = ({ id, type }: Entry) =>
  type === DIRECT && id === codes.PAYMENT_GATEWAY_FLUTTER_WAVE_TOKENIZED

function firstRows(entry: Entry): PaymentOption[] {
  if (comesLast(entry)) return []
  return [rowOf(entry, cardGatewayOf(entry) || checkOf(entry) ? 'loading' : 'plain')]
}

/** The saved cards, or null if the server refuses to list them. Rejects if no answer comes. */
const listCards = ({ list }: CardGateway) =>
  list().catch(failure => (isRefusal(failure) ? null : Promise.reject(failure)))

const addRow = (entry: Entry) => rowOf(entry, savingAt(entry.id) ? 'loading' : 'add card')

/** Returns nothing if the rows stay as they are. Rejects if no answer comes. */
async function loadRows(entry: Entry): Promise<PaymentOption[] | undefined> {
  const check = checkOf(entry)
  if (check) return [{ ...rowOf(entry, 'plain'), isVerified: !!(await orNothing(check())) }]
  const gateway = cardGatewayOf(entry)
  if (!gateway) return undefined
  const cards = await listCards(gateway)
  if (cards === null) return undefined
  if (!cards) return []
  const rows = cards.map(card => ({
    ...rowOf(entry, 'card'),
    ...card,
    ...(gateway.mostCards > 1 && { key: `${entry.place} ${card.paymentToken}` }),
    cvv: gateway.asksCvv,
  }))
  if (cards.length >= gateway.mostCards) return rows
  return [...rows, addRow(entry)]
}

/** The rows if there was none before, and the server refuses to list the cards. */
const rowsUnlisted = (entry: Entry) => (cardGatewayOf(entry)?.isEmptyOnFailure ? [addRow(entry)] : [])

const networkText = () => Strings.ErrorSelectNetwork ?? 'Please select network type'

export type PaymentOptions = ReturnType<typeof usePaymentOptions>

/** The ways to pay that the edition offers, with the driver's saved cards, and which of them he has chosen. */
export function usePaymentOptions(operation: codes.WalletPaymentType) {
  const [entries] = useState(() => entriesFor(operation))
  const [blocks, setBlocks] = useState(() => new Map(entries.map(entry => [entry.place, firstRows(entry)])))
  const [chosenKey, setChosenKey] = useState(() => [...blocks.values()].flat()[0]?.key)
  const [cvvValue, setCvvValue] = useState('')
  const [selectedNetwork, setSelectedNetwork] = useState<string>()
  const [allTurns] = useState(() => new Map(entries.map(({ place }) => [place, createTurns()])))

  function take({ key }: PaymentOption): void {
    setChosenKey(key)
    setCvvValue('')
  }

  const redraw = (place: number, isMeant: (row: PaymentOption) => boolean, kind: PaymentOption['kind']) =>
    setBlocks(now => {
      const rows = now.get(place) ?? []
      return new Map(now).set(
        place,
        rows.map(row => (isMeant(row) ? { ...row, kind } : row)),
      )
    })

  async function load(entry: Entry, onRead?: (rows: PaymentOption[]) => void): Promise<void> {
    const turn = allTurns.get(entry.place)?.next(() => load(entry, onRead))
    const saving = savingAt(entry.id)
    if (saving) {
      // The driver has left the form for a card before it was saved. He cannot add one until the answer is there, or
      // the same card might be saved twice.
      redraw(entry.place, ({ kind }) => kind === 'add card', 'loading')
      saving.then(() => {
        if (turn?.isLatest()) load(entry)
      })
    }
    const show = (rowsAfter: (old: PaymentOption[]) => PaymentOption[]) =>
      setBlocks(now => {
        const old = now.get(entry.place)?.filter(({ kind }) => kind !== 'loading' && kind !== 'failed')
        return new Map(now).set(entry.place, rowsAfter(old ?? []))
      })
    try {
      const rows = await loadRows(entry)
      if (!turn?.isLatest()) return
      show(old => rows ?? (old.length > 0 ? old : rowsUnlisted(entry)))
      onRead?.(rows ?? [])
    } catch {
      if (turn?.hasFailed()) show(old => (old.length > 0 ? old : [rowOf(entry, 'failed')]))
    }
  }

  const open = useEffectEvent(() => {
    const ends = [...allTurns.values()].map(turns => turns.open())
    for (const entry of entries) load(entry)
    return () => {
      for (const end of ends) end()
    }
  })
  useEffect(() => open(), [])

  /** Two gateways share one stored card, so a change at one of them reloads both. */
  function reload({ id, place }: Entry, onRead?: (rows: PaymentOption[]) => void): void {
    const inVault = [codes.PAYMENT_GATEWAY_PAY_GATE_VAULT, codes.PAYMENT_GATEWAY_GREENPAY]
    const ids = inVault.includes(id) ? inVault : [id]
    for (const entry of entries)
      if (ids.includes(entry.id)) load(entry, entry.place === place ? onRead : undefined)
  }

  /** Whether a row cannot be used to pay. A toast tells the driver why. */
  function isRefused({ id, isVerified }: PaymentOption): boolean {
    const lacksNetwork = id === codes.PAYMENT_GATEWAY_MOBILE_MONEY_GHANA && !selectedNetwork
    if (isVerified === false) showToast(Strings.mobile_money_validation)
    else if (lacksNetwork) showErrorToast(networkText())
    return isVerified === false || lacksNetwork
  }

  /** Deletes a card without keeping the driver waiting: only this card cannot be chosen meanwhile. */
  async function remove(row: PaymentOption): Promise<void> {
    const show = (kind: PaymentOption['kind']) => redraw(row.place, ({ key }) => key === row.key, kind)
    show('loading')
    const gateway = cardGatewayOf(row)
    /** The card may be gone though no answer came, or be refused now because an earlier try had none. */
    async function isGone(failure: unknown): Promise<boolean> {
      const cards = gateway && (await listCards(gateway).catch(() => undefined))
      // Some servers refuse to list the cards if there is none. But one that has refused the deletion may refuse anything.
      if (cards === null) return !!gateway?.isEmptyOnFailure && !isRefusal(failure)
      return !!cards && !cards.some(({ paymentToken }) => paymentToken === row.paymentToken)
    }
    try {
      await gateway?.remove?.(row.paymentToken)
    } catch (failure) {
      if (!(await isGone(failure))) {
        showErrorToast(messageOf(failure))
        show('card')
        return reload(row)
      }
    }
    setChosenKey(key => (key === row.key ? undefined : key))
    reload(row)
  }

  const chosen = [...blocks.values()]
    .flat()
    .find(({ key, kind }) => key === chosenKey && (kind === 'plain' || kind === 'card'))

  return {
    blocks: entries.map(entry => ({ ...entry, rows: blocks.get(entry.place) ?? [] })),
    chosen,
    cvvValue,
    setCvvValue,
    selectedNetwork,
    /** Picking a network also chooses the option that it belongs to. */
    selectNetwork(row: PaymentOption, network: string): void {
      setSelectedNetwork(network)
      take(row)
    },
    choose(row: PaymentOption): void {
      if (!isRefused(row) && row.key !== chosenKey) take(row)
    },
    /**
     * The chosen option, with the security code and the network for it. If it cannot be used to pay, a toast says why,
     * and this gives nothing.
     */
    checkChosen() {
      if (!chosen) showErrorToast(Strings.ValidationSelectCard)
      return chosen && !isRefused(chosen)
        ? { ...chosen, cvvValue, extraData: { selectedNetwork } }
        : undefined
    },
    retry(row: PaymentOption): void {
      setBlocks(now => new Map(now).set(row.place, [{ ...row, kind: 'loading' }]))
      load(row)
    },
    addCardClicked(row: PaymentOption): void {
      const keys = blocks.get(row.place)?.map(({ kind, key }) => kind === 'card' && key)
      /** The driver wants to pay with his new card. Nothing is chosen until the list shows whether it was saved. */
      function onAdded(): void {
        take(row)
        reload(row, rows => {
          const added = rows.find(({ kind, key }) => kind === 'card' && !keys?.includes(key))
          setChosenKey(now => (now === row.key ? (added?.key ?? chosenKey) : now))
        })
      }
      if (!cardGatewayOf(row)?.register) {
        NavigationService.push('PaymentWebViewSenangpay', { title: Strings.AddCard, onPaymentDone: onAdded })
        return
      }
      const cvvDisable = row.id === codes.PAYMENT_GATEWAY_PAY_GATE_VAULT
      /**
       * If the driver has left the form before the answer came, he may have chosen something else since. That choice
       * stays.
       */
      function onCardAdded(): void {
        if (NavigationService.getScreen()?.name === 'AddCard') onAdded()
        else reload(row)
      }
      NavigationService.push('AddCard', { payment_gateway_id: row.id, onCardAdded, cvvDisable })
    },
    deleteCardClicked: (row: PaymentOption) =>
      confirm({
        title: Strings.delete_card,
        message: Strings.delete_card_confirm_msg,
        onYes: () => remove(row),
      }),
  }
}
