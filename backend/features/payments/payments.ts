/*
 * Joins the routes for checkout, pages and cards into one feature and gives the desk two actions
 * on payments. One sets how the bank answers from now on and settles the requests that wait for
 * it; the other brings pending payments to an end as paid or refused.
 */
import type { Feature } from '../../core/Feature.ts'
import { cardRoutes } from './cardRoutes.ts'
import { cardServiceRoutes } from './cardServices.ts'
import { bankIn } from './cards.ts'
import { checkoutRoutes } from './checkout.ts'
import { delayedIn, notify } from './merchant.ts'
import { pageRoutes } from './pageGateways.ts'

/** The platform's payment service, and the gateways behind it under "/gateways/". */
export const payments: Feature = {
  title: 'Payments',
  routes: [...checkoutRoutes, ...pageRoutes, ...cardRoutes, ...cardServiceRoutes],
  actions: [
    {
      name: 'bank',
      label: 'How banks answer saved cards and mobile money',
      fields: world => ({ answer: bankIn(world).answer, asksPayer: bankIn(world).asksPayer ? 'Y' : 'N' }),
      labels: { asksPayer: 'asks the payer on a page' },
      choices: { answer: ['paid', 'pending', 'refused', 'silent'] },
      run(world, { answer, asksPayer }) {
        const bank = Object.assign(bankIn(world), { answer, asksPayer: asksPayer === 'Y' })
        // splice(0) empties the queue before the first callback runs, so nobody is answered twice.
        // With 'silent' the queue stays as it is until another answer is chosen.
        if (bank.answer !== 'silent') for (const say of bank.waiting.splice(0)) say(bank.answer)
      },
    },
    {
      name: 'delayed-payments',
      label: 'Bring the payments to their end that a gateway has called pending',
      fields: () => ({ paid: 'Y' }),
      hindrance: world => (delayedIn(world).length > 0 ? undefined : 'No payment is pending'),
      run(world, { paid }) {
        // One choice covers all pending payments, and anything but 'Y' refuses them.
        for (const { driver, entry } of delayedIn(world))
          notify(driver, entry, paid === 'Y' ? 'paid' : 'refused')
      },
    },
  ],
}
