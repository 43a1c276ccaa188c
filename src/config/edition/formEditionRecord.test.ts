/*
 * Checks how `formEditionRecord` lays an edition's own row and the keys of the build over the
 * defaults. The tests go through `form`, which adds the two names that every row must have and
 * assumes Android and a build without keys, so each test passes only what it is about. The test of
 * the map layers is the one that changes shared state, the language of `Strings`, and it sets the
 * language back.
 */
import { expect, test } from 'vitest'
import { wp } from '#/config/look/sizes'
import { Strings } from '#/strings/Strings'
import { defaultEdition } from './defaultEdition'
import type { EditionRow } from './EditionRecord'
import { formEditionRecord } from './formEditionRecord'

const identity = { appDisplayName: 'Test Driver', androidPackageName: 'app.test.driver' }
const form = (row: Partial<EditionRow> = {}, settings = {}, os: 'android' | 'ios' = 'android') =>
  formEditionRecord({ ...identity, ...row }, settings, os)

test('an edition that sets only its names has all defaults, and none of the optional settings', () => {
  // The strict comparison also fails on a key that is present with the value undefined, so a
  // setting that nobody gives must be left out altogether.
  expect(form()).toStrictEqual({ ...defaultEdition, ...identity })
  expect(Object.values(defaultEdition)).not.toContain(undefined)
  // These must be absent and not have a default, because the code that reads them then has another way.
  for (const option of ['defaultCountryCode', 'waitingTimerStartMeterInterval', 'freshchatConfigs'])
    expect(form()).not.toHaveProperty(option)
})

test("an edition's value replaces the default as a whole, also if it is empty or false", () => {
  // The empty `mediaOption` must not be merged with the default `[1, 2]`, and `false` must win
  // over the default `true`.
  const row = { mediaOption: [], withdrawEnabled: false, dateFormat: '', defaultCountryCode: 'ZA' }
  expect(form(row)).toMatchObject(row)
})

test('a width in percent becomes a share of the screen', () => {
  // Only the splash has a size in this row, so the introduction keeps its default of 150 by 150.
  // The height is never a percentage and passes through unchanged.
  const { splashImageSize, introImageSize } = form({ splashImageSize: { width: '90%', height: 200 } })
  expect(splashImageSize).toEqual({ width: wp(90), height: 200 })
  expect(introImageSize).toEqual({ width: 150, height: 150 })
})

test("the name of a payment option can be a fixed text or one of the application's texts", () => {
  const names = [{ key: 'CreditorDebitcard' }, 'Cash'] as const
  const texts = [Strings.CreditorDebitcard, 'Cash']
  expect(form({ payment_gateway_names: names }).payment_gateway_names).toEqual(texts)
  // The options may also be grouped by company id. Each list is then translated by itself, and an
  // empty one stays in place.
  expect(form({ payment_gateway_names: { 7: names, 8: [] } }).payment_gateway_names).toEqual({
    7: texts,
    8: [],
  })
})

test("titles of map layers follow the driver's language", async () => {
  // The layer is formed once, before the language changes. Its title is a getter, so the same
  // object gives the French text later; a title copied while forming would stay English.
  const [layer] = form({
    mapLayerOptions: [{ type: 1, title: { key: 'ShowQueue' }, active: false }],
  }).mapLayerOptions
  expect(layer?.title).toBe('Show Queue')
  try {
    Strings.setContent({ en: {}, fr: { ShowQueue: 'Afficher la file' } })
    await Strings.setLanguage('fr')
    expect(layer?.title).toBe('Afficher la file')
  } finally {
    // `Strings` is shared, so the language goes back even if an expectation above fails.
    await Strings.setLanguage('en')
  }
})

test("keys come from the build's settings, and iPhones may have an update key of their own", () => {
  const settings = {
    EDITION_API_KEY: 'api key',
    UPDATE_KEY_ANDROID: 'update key',
    UPDATE_KEY_IOS: '',
    CHAT_APP_ID: 'chat id',
    CHAT_APP_KEY: 'chat key',
    ATTRIBUTION_KEY: 'attribution key',
  }
  expect(form({}, settings)).toMatchObject({
    uuid: 'api key',
    deploymentKey: 'update key',
    freshchatConfigs: { APP_ID: 'chat id', APP_KEY: 'chat key' },
    extraData: { appFlyerData: { dev_key: 'attribution key' } },
  })
  expect(form({}, settings, 'ios').deploymentKey).toBe('update key')
  // The iPhone's own key wins over the general one, but on iOS alone: Android ignores it in the
  // next line.
  expect(form({}, { ...settings, UPDATE_KEY_IOS: 'own key' }, 'ios').deploymentKey).toBe('own key')
  expect(form({}, { ...settings, UPDATE_KEY_IOS: 'own key' }).deploymentKey).toBe('update key')
  // The chat needs both its id and its key; with one of them the whole setting is absent.
  expect(form({}, { CHAT_APP_ID: 'no key' })).not.toHaveProperty('freshchatConfigs')
})
