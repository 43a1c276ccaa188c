import { perDriver } from '../../core/drivers.ts'
import { perWorld } from '../../core/World.ts'
import { newId, type Outcome } from './merchant.ts'

export type Card = { token: string; last4: string; cvv?: string }

/** How banks and mobile-money accounts answer a charge without a page. It is set at the desk. */
export const bankIn = perWorld(() => ({
  answer: 'paid' as Outcome | 'silent',
  asksPayer: false,
  /** The charges that a silent bank has not answered yet. */
  waiting: [] as ((outcome: Outcome) => void)[],
}))

/** The cards that the platform stores for a driver, by gateway. */
const walletsOfCards = perDriver(() => new Map<string, Card[]>())

export function cardsOf(driver: Parameters<typeof walletsOfCards>[0], gateway: string): Card[] {
  const all = walletsOfCards(driver)
  const cards = all.get(gateway) ?? []
  all.set(gateway, cards)
  return cards
}

/** The cards that the gateways have accepted, each under the token that it got there. */
export const vault = new Map<string, Card>()

function passesLuhn(digits: string): boolean {
  const sum = [...digits].toReversed().reduce((total, digit, place) => {
    const value = Number(digit) * (place % 2 ? 2 : 1)
    return total + (value > 9 ? value - 9 : value)
  }, 0)
  return /^\d{13,19}$/.test(digits) && sum % 10 === 0
}

/** Accepts a card if its number and its date ("MMYY") are valid. A number that ends in 0002 is declined. */
export function tokenize(number: unknown, date: string, cvv?: unknown): Card | undefined {
  const digits = String(number)
  const isCurrent =
    /^(0[1-9]|1[0-2])\d\d$/.test(date) && Number(date.slice(2)) >= new Date().getFullYear() % 100
  if (!passesLuhn(digits) || !isCurrent || digits.endsWith('0002')) return undefined
  const card = { token: newId('card'), last4: digits.slice(-4), cvv: cvv ? String(cvv) : undefined }
  vault.set(card.token, card)
  return card
}

export const withoutBlanks = (number: unknown): string => String(number).replaceAll(' ', '')
