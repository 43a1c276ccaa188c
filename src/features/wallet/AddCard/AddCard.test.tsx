import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import * as codes from '#/config/codes/paymentCodes'
import { openScreen } from '#/testing/accountScreens'
import { answerByPath, refused } from '#/testing/answerByPath'
import { changeEdition } from '#/testing/changeEdition'
import { button, field, toast } from '#/testing/controls'
import { heldAnswers } from '#/testing/heldAnswers'
import { openRoutes } from '#/testing/openRoutes'
import { shortenWait } from '#/testing/shortWait'

afterEach(() => vi.restoreAllMocks())

test('nobody has to wait until a card is saved or deleted', async () => {
  changeEdition({
    payment_gateway_type: [codes.PAYMENT_GATEWAY_TYPE_OTHER],
    payment_gateway_id: [codes.PAYMENT_GATEWAY_FISERV],
    payment_gateway_names: ['Gateway'],
  })
  shortenWait()
  let payment_methods: string[] = []
  const changes = heldAnswers<object>()
  answerByPath({
    config: { api_key: 'k', secret_key: 's' },
    'gateways/fiserv': () => Response.json({ paymentToken: { value: 't' } }),
    addcard: changes.ask,
    deletecard: changes.ask,
    cardlist: () => ({ payment_methods }),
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
  await expect.poll(openRoutes).toEqual(['Home', 'TopUpWallet'])
  payment_methods = ['t']
  await changes.give(0, {})
  await expect.element(toast).toHaveTextContent('Card Added Successfully')
  const card = page.getByRole('radio')
  await card.click()

  await button('Delete Card').click()
  await button('Yes').click()
  await expect.element(card).not.toBeInTheDocument()
  await page.getByRole('textbox', { name: /Amount/ }).fill('12')
  await changes.give(1, refused(1, 'Not this card'))
  await expect.element(toast).toHaveTextContent('Not this card')
  await expect.element(card).toBeChecked()
})
