import { readdir, readFile } from 'node:fs/promises'
import { expect, test } from 'vitest'
import { gatewayPages } from '#/config/codes/paymentCodes'
import type { RouteName } from '#/core/navigation/RouteParams'

const PANEL = 'Nothing opens it: the online home shows what is on it.'
const TAB = 'Nothing opens it: it is a tab of another screen.'
const UNUSED = 'Nothing opens it.'

/** The routes that no tour visits, and why no driver ever gets there. */
const UNSEEN: Partial<Record<RouteName, string>> = {
  TaxiHome: PANEL,
  RentalHomeUI: PANEL,
  ParcelHomeUI: PANEL,
  CargoHomeUI: PANEL,
  FoodHome: PANEL,
  FoodCurrentOrder: PANEL,
  NewFoodOrder: TAB,
  TaxiSubscription: TAB,
  MyProfileMain: UNUSED,
  EnterTokanPopup: UNUSED,
  AddMoneyWallet: UNUSED,
  Filter: UNUSED,
  PaymentWebViewAsiaHawala: UNUSED,
  PaymentWebViewFiserv: UNUSED,
}

const FOLDER = 'src/shell/routes'

async function namesIn(folder: string, files: RegExp, name: RegExp): Promise<string[]> {
  const found = (await readdir(folder)).filter(file => files.test(file))
  const texts = await Promise.all(found.map(file => readFile(`${folder}/${file}`, 'utf8')))
  return texts.flatMap(text => [...text.matchAll(name)].flatMap(match => match[1] ?? []))
}

test('every route is seen by a tour, which fails unless it comes there', async () => {
  const written = await namesIn(FOLDER, /^[a-z]/, /^ {2}(\w+): (?:\{|page,)/gm)
  const routes = [...written, ...Object.keys(gatewayPages)]
  const seen = await namesIn('journeys', /^(tour|gateways).*test\.ts$/, /\b(?:see|shows)\('(\w+)/g)
  expect(routes).toContain('Splash')
  expect(routes.filter(route => !seen.includes(route)).sort()).toEqual(Object.keys(UNSEEN).sort())
})
