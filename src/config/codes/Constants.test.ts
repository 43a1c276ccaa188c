import { expect, test } from 'vitest'
import { Images } from '#/config/look/Images'
import {
  getErrorForCode,
  PAYMENT_MODE,
  PAYMENT_MODE_IMAGE,
  PAYMENT_MODE_RATING,
  PAYMENT_MODE_SHORT,
} from './Constants'

test.each([
  [2002, 'This trip is already cancelled!'],
  [402, 'Mobile number is already registered!'],
  [4004, undefined],
  [-1, undefined],
  [0, undefined],
  [undefined, undefined],
])('error %s reads %s', (code, text) => {
  expect(getErrorForCode(code)).toBe(text)
})

test.each([
  { mode: 1, texts: ['Cash Payment', 'Cash', 'Cash to Collect'], image: Images.ic_Cash },
  { mode: 2, texts: ['Online Payment', 'Card', 'Credited Amount'], image: Images.ic_Card },
  {
    mode: 3,
    texts: ['Wallet Payment', 'Wallet', 'Amount used from Wallet'],
    image: Images.ic_SideWalletIcon,
  },
  { mode: 4, texts: ['', '', ''], image: Images.ic_Card },
  { mode: 0, texts: ['', '', ''], image: Images.ic_Cash },
  { mode: undefined, texts: ['', '', ''], image: Images.ic_Cash },
])('payment mode $mode', ({ mode, texts, image }) => {
  expect([PAYMENT_MODE(mode), PAYMENT_MODE_SHORT(mode), PAYMENT_MODE_RATING(mode)]).toEqual(texts)
  expect(PAYMENT_MODE_IMAGE(mode)).toBe(image)
})
