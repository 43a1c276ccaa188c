/*
 * Follows a card from the form through the gateway to the server's list, with answers held back so
 * that the driver can act in between. The dividing point is the handover: before it he can cancel
 * and nothing is saved, after it he can go on while the saving continues. The later tests treat
 * deletion, where the list of cards outweighs a lost or refused reply.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import * as codes from '#/config/codes/paymentCodes'
import { NavigationService } from '#/core/navigation/NavigationService'
import { openScreen } from '#/testing/accountScreens'
import { answerByPath, lost, refused } from '#/testing/answerByPath'
import { changeEdition } from '#/testing/changeEdition'
import { button, field, toast } from '#/testing/controls'
import { heldAnswers } from '#/testing/heldAnswers'
import { openRoutes } from '#/testing/openRoutes'
import { shortenWait } from '#/testing/shortWait'

afterEach(() => vi.restoreAllMocks())

const card = page.getByRole('radio')

/** The edition offers this gateway, and no other. */
const offer = (id: number) =>
  changeEdition({
    payment_gateway_type: [codes.PAYMENT_GATEWAY_TYPE_OTHER],
    payment_gateway_id: [id],
    payment_gateway_names: ['Gateway'],
  })

/** Types a card, and goes on before the server has answered. */
async function leaveCard(...ended: number[]) {
  // Adding and deleting share one queue of held requests, so answers are given by the order of the
  // calls: 0 is the new card, and a deletion after it is 1. The list of cards reads `saved` anew
  // each time, so a test changes it by pushing to that array.
  offer(codes.PAYMENT_GATEWAY_FISERV)
  shortenWait(...ended)
  const changes = heldAnswers<object>()
  const saved: string[] = []
  answerByPath({
    config: { api_key: 'k', secret_key: 's' },
    'gateways/fiserv': () => Response.json({ paymentToken: { value: 't' } }),
    addcard: changes.ask,
    deletecard: changes.ask,
    cardlist: () => ({ payment_methods: saved }),
  })
  await openScreen('TopUpWallet', { type: codes.WalletPaymentType.TopUpCash })
  await button('ADD CARD').click()
  for (const [name, text] of Object.entries({
    'Card Number': '4242424242424242',
    Expiry: '12/2099',
    cvv: '123',
  }))
    await field(name).fill(text)
  await button('ADD CARD').click()
  await button('GO ON').click()
  // The form is gone although `addcard` has no answer yet.
  await expect.poll(openRoutes).toEqual(['Home', 'TopUpWallet'])
  return { saved, answer: changes.give }
}

/**
 * The gateway, the path that takes the card, its reply and what is typed. Two cases share it and
 * differ only in how the driver leaves.
 */
const FISERV = [
  codes.PAYMENT_GATEWAY_FISERV,
  'gateways/fiserv',
  { paymentToken: { value: 't' } },
  { 'Card Number': '4242424242424242', Expiry: '12/2099', cvv: '123' },
] as const

test.each([
  ['a driver who leaves', ...FISERV],
  ['a driver who accepts a job', ...FISERV],
  [
    'who leaves',
    codes.PAYMENT_GATEWAY_STRIPE,
    'payment_methods',
    { id: 'pm' },
    { 'Card number': '4242424242424242', 'MM/YY': '1299', CVC: '123' },
  ],
] as const)(
  '%s before gateway %i has his card reads that no card is saved, and none is saved',
  async (who, id, path, taken, typed) => {
    offer(id)
    shortenWait()
    // Holds the gateway's reply, so the driver leaves while the card has not yet been handed over.
    const gateway = heldAnswers<Response>()
    const server = answerByPath({
      config: { api_key: 'k', secret_key: 's', stripe_key: 'k', client_secret: 's' },
      cardlist: { payment_methods: [], Card: [] },
      driver_wallet: {},
      addcard: {},
      setup_intents: Response.json({ setupIntent: { status: 'succeeded' } }),
      [path]: gateway.ask,
    })
    await openScreen('TopUpWallet', { type: codes.WalletPaymentType.TopUpCash })
    await button('ADD CARD').click()
    for (const [name, text] of Object.entries(typed)) await field(name).fill(text)
    await button('ADD CARD').click()
    await expect.element(page.getByText('no card is saved')).toBeVisible()
    // Before the handover there is only the way to cancel, as going on would promise a card that
    // may never be saved.
    expect(button('GO ON').query()).toBeNull()
    // Accepting a job takes the driver away without pressing anything, and the screens are gone
    // for him. Leaving by CANCEL is his own choice.
    const isAtWork = who === 'a driver who accepts a job'
    if (isAtWork) NavigationService.reset('Home')
    else await button('CANCEL').click()
    await expect.poll(openRoutes).toEqual(isAtWork ? ['Home'] : ['Home', 'TopUpWallet'])
    // The gateway accepts the card only after he has left. The late success must not lead to a
    // request that saves it.
    await gateway.give(0, Response.json(taken))
    // Only the driver who was taken away is told by a toast. The one who cancelled knows it
    // already and just finds the button again.
    if (isAtWork) await expect.element(toast).toHaveTextContent('Could not able add card')
    else await expect.element(button('ADD CARD')).toBeVisible()
    expect([...server.sent('addcard'), ...server.sent('setup_intents')]).toEqual([])
    if (!isAtWork) expect(toast.query()).toBeNull()
  },
)

test.each([
  ['saved', {}, ['t']],
  ['refused', refused(1, 'Not this card'), []],
])('no card can be added while one is on its way; once it is %s, one can', async (_, reply, cards) => {
  const { saved, answer } = await leaveCard()
  await expect.element(button('ADD CARD')).not.toBeInTheDocument()
  // Opens the wallet anew, so the card on its way must be remembered outside the screen.
  NavigationService.goBack()
  NavigationService.push('TopUpWallet', { type: codes.WalletPaymentType.TopUpCash })
  await expect.element(page.getByRole('group', { name: 'Gateway' }).getByRole('progressbar')).toBeVisible()
  await expect.element(button('ADD CARD')).not.toBeInTheDocument()
  // The list has to contain the card before the reply is given, because the reply leads to a new
  // look at the list.
  saved.push(...cards)
  await answer(0, reply)
  await expect.element(button('ADD CARD')).toBeVisible()
  expect(card.elements()).toHaveLength(cards.length)
})

test('if the answer about a card never comes, the driver can add a card again after a while', async () => {
  // The reply is never given, so only the end of the wait named here can bring the button back.
  await leaveCard(180_000)
  await expect.element(button('ADD CARD')).toBeVisible()
})

test('the driver can go on while a card is being saved or deleted', async () => {
  const { saved, answer } = await leaveCard()
  saved.push('t')
  await answer(0, {})
  await expect.element(toast).toHaveTextContent('Card Added Successfully')
  await card.click()

  await button('Delete Card').click()
  await button('Yes').click()
  // The card vanishes before the server has answered the deletion.
  await expect.element(card).not.toBeInTheDocument()
  await page.getByRole('textbox', { name: /Amount/ }).fill('12')
  // Request 1 is the deletion. Its refusal brings the card back, still chosen as before.
  await answer(1, refused(1, 'Not this card'))
  await expect.element(toast).toHaveTextContent('Not this card')
  await expect.element(card).toBeChecked()
})

test.each([
  ['lost, though the card is gone,', lost, []],
  ['lost, and the card is still there,', lost, ['t']],
  ['refused, because the card is gone already,', refused(1, 'No such card'), []],
])(
  'if the reply to a deletion is %s the driver reads what the list of cards says',
  async (_, reply, left) => {
    offer(codes.PAYMENT_GATEWAY_FISERV)
    let payment_methods = ['t']
    answerByPath({
      deletecard() {
        // The list changes even if the reply is lost or a refusal, as if the server had done its
        // work and only the answer went wrong.
        payment_methods = left
        return typeof reply === 'function' ? reply() : reply
      },
      cardlist: () => ({ payment_methods }),
      v3: {},
    })
    await openScreen('TopUpWallet', { type: codes.WalletPaymentType.TopUpCash })
    await button('Delete Card').click()
    await button('Yes').click()
    // An error is shown only if the card is still there. If it is gone, the driver has what he
    // wanted and reads nothing.
    if (left.length > 0) await expect.element(toast).toHaveTextContent('Something went wrong')
    await expect.element(button('ADD CARD')).toBeVisible()
    await expect.poll(() => card.elements()).toHaveLength(left.length)
    if (left.length === 0) expect(toast.query()).toBeNull()
  },
)

test.each([
  ['refused, it stays in the list', refused(1, 'Not this card'), 'Not this card'],
  ['lost, it counts as gone', lost, undefined],
])('a server refuses to list the cards: if the deletion of one is %s', async (_, reply, message) => {
  offer(codes.PAYMENT_GATEWAY_PAYSTACK_RECURRING)
  const lists = [{ token_added: 'Y', id: 't' }]
  const server = answerByPath({
    delete_token: reply,
    // The first request gets the one card, and each later one is refused. The list therefore
    // cannot settle whether the deletion worked, and the reply has to.
    get_token: () => lists.shift() ?? refused(1, 'There is no card'),
    v3: {},
  })
  await openScreen('TopUpWallet', { type: codes.WalletPaymentType.TopUpCash })
  await button('Delete Card').click()
  await button('Yes').click()
  // Waits for all three requests, the first listing and the two refused ones, so the checks below
  // do not pass too early.
  await expect.poll(() => server.asked('get_token')).toHaveLength(3)
  if (message) await expect.element(toast).toHaveTextContent(message)
  else await expect.element(button('ADD CARD')).toBeVisible()
  expect(card.elements()).toHaveLength(message ? 1 : 0)
  expect(button('ADD CARD').elements()).toHaveLength(message ? 0 : 1)
  if (!message) expect(toast.query()).toBeNull()
})
