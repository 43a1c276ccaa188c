import type { Feature } from '../../core/Feature.ts'
import { cardRoutes } from './cardRoutes.ts'
import { cardServiceRoutes } from './cardServices.ts'
import { bankIn } from './cards.ts'
import { checkoutRoutes } from './checkout.ts'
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
      run: (world, { answer, asksPayer }) =>
        Object.assign(bankIn(world), { answer, asksPayer: asksPayer === 'Y' }),
    },
  ],
}
