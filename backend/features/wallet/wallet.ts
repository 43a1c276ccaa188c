/*
 * Lets a driver see his wallet, top it up, withdraw money and turn cash into credit, and lets an
 * operator answer what is waiting. The calls that move money first check the amount with `faultOf`
 * and only then add an entry, so a refused call leaves the wallet as it was. Money going out has a
 * negative amount. Cash top-ups and withdrawals are also kept in `requestsOf`, from which the
 * action at the end settles those still pending.
 */
import { companyIn } from '../../core/company.ts'
import { type Driver, driversIn, perDriver } from '../../core/drivers.ts'
import type { Feature } from '../../core/Feature.ts'
import { type Reply, refusal, success } from '../../core/http.ts'
import { settle, transactionsOf } from '../../core/topUps.ts'
import type { World } from '../../core/World.ts'
import { balanceOf, enterInWallet, sumOfMoney, type WalletEntry, walletOf } from '../../core/wallets.ts'

const CHARGE_RATE = 0.02

/** The driver's top-ups in cash and his withdrawals. Each is pending until the company has answered. */
const requestsOf = perDriver(() => [] as WalletEntry[])

/**
 * Nothing is taken out of `requestsOf` here, so the state alone tells whether an entry still needs
 * an answer.
 */
const openRequests = (world: World) =>
  driversIn(world).flatMap(driver =>
    requestsOf(driver).flatMap(entry => (entry.state === 'pending' ? [{ driver, entry }] : [])),
  )

/**
 * Adds the signed amounts of the entries that `counts` accepts. For `availableTo`, 100 done, a
 * pending top-up of 50 and a pending withdrawal of 30 give 70.
 */
const sumOf = (driver: Driver, counts: (entry: WalletEntry) => boolean) =>
  sumOfMoney(walletOf(driver).entries.map(entry => (counts(entry) ? entry.amount : 0)))

/** The money that a driver can spend. An amount that is about to leave the wallet cannot be spent again. */
const availableTo = (driver: Driver) =>
  sumOf(driver, ({ state, amount }) => state === 'done' || (state === 'pending' && amount < 0))

/**
 * The state is checked before the kind, so a pending withdrawal is P and becomes W only once it is
 * done.
 */
function letterOf({ state, reason, amount }: WalletEntry): string {
  if (state !== 'done') return state === 'pending' ? 'P' : 'F'
  if (amount >= 0) return 'C'
  return reason === 'withdrawal' ? 'W' : 'D'
}

/**
 * Returns the refusal for a bad amount or a known transaction, or undefined if the entry can be
 * made. Top-ups and withdrawals share one set of transaction ids, so an id used for one is refused
 * for the other.
 */
function faultOf(driver: Driver, amount: unknown, least: unknown, id?: unknown): Reply | undefined {
  // Allows digits with up to two decimals: 12.5 passes, but -5, 1e3 and 12.505 do not. Zero
  // matches the pattern, so it needs the second check.
  if (!/^\d+(\.\d{1,2})?$/.test(String(amount)) || !Number(amount)) return refusal('This is no amount')
  if (Number(amount) < Number(least)) return refusal(`The smallest amount is ${least}`)
  return transactionsOf(driver).has(String(id)) ? refusal('This transaction is known already') : undefined
}

export const wallet: Feature = {
  title: 'Wallet',
  routes: [
    {
      method: 'GET',
      path: 'v3.2/wallet/driver_wallet/:driver_id',
      // Transfers are negative, so those of 20 and 5 add up to -25 and are shown as 25.
      answer: (_, __, driver) =>
        success({
          wallet: {
            wallet_id: walletOf(driver).id,
            wallet_balance: balanceOf(driver),
            nonrefundable_balance: Math.abs(sumOf(driver, ({ reason }) => reason === 'transfer')),
          },
        }),
    },
    {
      method: 'GET',
      path: 'v3.2/wallet/history',
      needs: ['user_id', 'user_type', 'start', 'limit'],
      answer(_, { params }, driver) {
        // `toReversed` makes a copy, so the wallet keeps its own order.
        const entries = walletOf(driver).entries.toReversed()
        // With 25 entries, a start of 20 and a limit of 10 give the last five and "Y", as 30 is
        // past the end. A start of 10 gives ten entries and "N".
        const end = Number(params.start) + Number(params.limit)
        return success({
          wallet_activities: entries.slice(Number(params.start), end).map(entry => ({
            description: entry.description,
            txn_number: entry.id,
            topup_date: Math.floor(entry.time / 1000),
            amount: Math.abs(entry.amount),
            status: letterOf(entry),
          })),
          is_last: end >= entries.length ? 'Y' : 'N',
        })
      },
    },
    {
      method: 'POST',
      path: 'v3.2/wallet/driver_wallet',
      needs: ['driver_id', 'wallet_id', 'value', 'payment_mode'],
      // The transaction id decides the kind of top-up. Either kind starts as pending and, being
      // positive, adds nothing to `availableTo` until it is done.
      answer(world, { params: { value, transaction_id: id } }, driver) {
        const fault = faultOf(driver, value, companyIn(world).settings.csc_034, id)
        if (fault) return fault
        const description = id ? 'Online top-up' : 'Cash top-up'
        const entry = enterInWallet(driver, {
          reason: 'top-up',
          description,
          amount: Number(value),
          state: 'pending',
        })
        // An online top-up is not put in `requestsOf`, so the operator's action leaves it alone.
        if (id) transactionsOf(driver).set(String(id), entry)
        else requestsOf(driver).push(entry)
        return success({})
      },
    },
    {
      method: 'POST',
      path: 'v3.2/wallet/withdraw',
      needs: ['driver_id', 'wallet_id', 'amount', 'transaction_id'],
      answer(world, { params: { amount, transaction_id: id } }, driver) {
        const fault = faultOf(driver, amount, companyIn(world).settings.csc_033, id)
        if (fault) return fault
        // Pending withdrawals are already subtracted here. With 100 in the wallet and 70 on its
        // way out, a second withdrawal of 40 is refused.
        if (Number(amount) > availableTo(driver))
          return refusal('Your balance does not cover this withdrawal')
        const entry = enterInWallet(driver, {
          reason: 'withdrawal',
          description: 'Withdrawal',
          amount: -Number(amount),
          state: 'pending',
        })
        // The id stops the same withdrawal from being entered twice, and the request list lets the
        // operator answer it.
        transactionsOf(driver).set(String(id), entry)
        requestsOf(driver).push(entry)
        return success({})
      },
    },
    {
      method: 'POST',
      path: 'v3.2/wallet/transfer_credit',
      needs: ['driver_id', 'wallet_id', 'value'],
      answer(_, { params: { value } }, driver) {
        // A least amount of 0 means that only the form of the amount and zero itself are checked.
        const fault = faultOf(driver, value, 0)
        if (fault) return fault
        const amount = -Number(value)
        // At least 1 must remain after a transfer: from 50, a driver can move 49 but not 49.50. A
        // withdrawal, by contrast, can take everything.
        if (sumOfMoney([availableTo(driver), amount]) < 1)
          return refusal('Your balance does not cover this transfer')
        enterInWallet(driver, { reason: 'transfer', description: 'Cash to credit', amount })
        return success({})
      },
    },
    {
      method: 'GET',
      path: 'v3.2/base/other_charges',
      needs: ['type', 'amount', 'company_id'],
      // The charge applies only if the company's setting is "Y": an amount of 250 then gives 5.
      // Otherwise the list is empty.
      answer: (world, { params }) =>
        success(
          companyIn(world).settings.cm_018 === 'Y'
            ? [{ value: sumOfMoney([Number(params.amount) * CHARGE_RATE]) }]
            : [],
        ),
    },
  ],
  actions: [
    {
      name: 'cash-requests',
      label: 'Answer the requests for cash top-ups and withdrawals',
      fields: () => ({ approved: 'Y' }),
      hindrance: world => (openRequests(world).length > 0 ? undefined : 'No request waits'),
      run(world, { approved }) {
        // The list is built before anything is settled, so the count returned covers each request
        // answered in this run.
        const requests = openRequests(world)
        // One answer applies to all waiting requests, and anything other than "Y" rejects them. A
        // failed withdrawal no longer counts in `availableTo`, so the driver can spend that money
        // again.
        for (const { driver, entry } of requests) settle(driver, entry, approved === 'Y' ? 'done' : 'failed')
        return requests.length
      },
    },
  ],
}
