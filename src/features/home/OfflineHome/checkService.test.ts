/*
 * Tests checkService by its result: the errors found, in their order, and whether the check is
 * complete. Before each test the clock is pinned and the session gets a signed-in driver, his
 * company, one region and the default delivery settings, and the test then changes what its case
 * is about. Answers are given by path, laid over `fine`, a set in which nothing is wrong. The
 * cases go from driving services to food, then to regions and to a position that is not known.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { CompanyConfig } from '#/config/company/CompanyConfig'
import { getDefautDriverConfig } from '#/config/company/getDefautDriverConfig'
import { type SessionRecord, setSessionField, store } from '#/core/store/store'
import { answerByPath, lost, refused } from '#/testing/answerByPath'
import { checkService } from './checkService'

const TAXI = 1
const RENTAL = 2
/**
 * Has to equal TRIP_TYPE_FOOD_DELIVERY, by which checkService chooses the food checks. The other
 * two codes take the driving checks.
 */
const FOOD = 7

/**
 * The region below is a square from 0 to 9 both ways, so 1, 1 lies within it and latitude 20
 * beyond it.
 */
const inside = { latitude: 1, longitude: 1 }
const outside = { latitude: 20, longitude: 1 }

/**
 * An empty service_type_ids admits every service. 'own' matches the company that beforeEach puts
 * into the session, so another value makes it a stranger's region.
 */
const region = (service_type_ids: string, company_uuid = 'own') => ({
  geoData: [
    { latitude: 0, longitude: 0 },
    { latitude: 0, longitude: 9 },
    { latitude: 9, longitude: 9 },
    { latitude: 9, longitude: 0 },
  ],
  service_type_ids,
  company: { company_uuid, id: 1, currency: 'USD', type: 0 },
})

/**
 * The commission_id makes the plan count as assigned. An end_date of -1 means no end, although as
 * a time it would lie long before the pinned clock.
 */
const plan = { commission_id: 4, end_date: -1 }
/**
 * A case replaces whole entries of this. An entry set to undefined stays in the spread and stands
 * for a reply without content, not for a failure.
 */
const fine = {
  'subscription/assign': plan,
  'partner/subscription': { current_plan: { _id: 5 } },
  service_area: { service_area: [{ id: 1 }] },
  check_eligibility: { limit_crossed: 'N' },
}

/**
 * The tests share one store, so a value set here lasts until beforeEach or another call overwrites
 * it.
 */
const set = <Key extends keyof SessionRecord>(key: Key, value: SessionRecord[Key]) =>
  store.dispatch(setSessionField(key, value))

/**
 * Starts from the default configuration, not from the session, so flags of earlier calls do not
 * add up and {} takes them back.
 */
function setDelivery(flags: Partial<CompanyConfig['delivery_config']>): void {
  const config = getDefautDriverConfig()
  set('company_config', { ...config, delivery_config: { ...config.delivery_config, ...flags } })
}

// Date.now counts milliseconds and end_date seconds, so the pinned moment is second 1_700_000_000:
// 1_699_999_999 has just passed and 1_700_000_001 is still to come. The user is set each time
// because one test signs him out.
beforeEach(() => {
  vi.spyOn(Date, 'now').mockReturnValue(1_700_000_000_000)
  set('token', 'Token 1')
  set('user', { id: 7 })
  set('company', { company_uuid: 'own' })
  set('opearation_region', { geofences: [region('')] })
  setDelivery({})
})

afterEach(() => vi.restoreAllMocks())

/**
 * Joins id and message so that a case can name an error in one string; description and
 * endsInRegion are not compared.
 */
const find = async (service: number, place = inside) => {
  const { errors, isComplete } = await checkService(service, () => [place])
  return { found: errors.map(({ id, message }) => `${id} ${message}`), isComplete }
}

// The columns are the name, the answers laid over `fine`, the errors and isComplete. A failed
// question on the plan ends the check, so the crossed limit in that case is never found. A failed
// question on the balance is turned into a result instead, so an earlier error survives: no plan
// and no answer give both 1 and 5.
test.each([
  ['everything in order', {}, [], true],
  [
    'a plan that ended a second ago',
    { 'subscription/assign': { ...plan, end_date: 1_699_999_999 } },
    ['2 Subscription Expired !!'],
    true,
  ],
  ['a plan that ends in a second', { 'subscription/assign': { ...plan, end_date: 1_700_000_001 } }, [], true],
  ['a plan without an end', { 'subscription/assign': { ...plan, end_date: null } }, [], true],
  ['no plan', { 'subscription/assign': undefined }, ['1 No Subscription Assigned'], true],
  [
    'a plan without a commission',
    { 'subscription/assign': { end_date: -1 } },
    ['1 No Subscription Assigned'],
    true,
  ],
  ['a crossed limit', { check_eligibility: { limit_crossed: 'Y' } }, ['3 Credit Limit Crossed'], true],
  ['no word on the balance', { check_eligibility: undefined }, ['3 Low Balance'], true],
  ['a refused question on the balance', { check_eligibility: refused(1) }, ['3 Low Balance'], false],
  [
    'a refused question on the plan',
    { 'subscription/assign': refused(1), check_eligibility: { limit_crossed: 'Y' } },
    ['1 No Subscription Assigned'],
    false,
  ],
  ['no answer on the balance', { check_eligibility: lost }, ['5 Something went wrong'], false],
  ['no answer on the plan', { 'subscription/assign': lost }, ['5 Something went wrong'], false],
  [
    'no plan, and no answer on the balance',
    { 'subscription/assign': undefined, check_eligibility: lost },
    ['1 No Subscription Assigned', '5 Something went wrong'],
    false,
  ],
])('a taxi driver with %s', async (_, answers, found, isComplete) => {
  answerByPath({ ...fine, ...answers })
  expect(await find(TAXI)).toEqual({ found, isComplete })
})

// `leave` signs the driver out while the plan is being answered, so the check stops before it asks
// for the balance. The second run stops before its first question, which is why the plan has still
// been asked for just once.
test('the check asks nothing more once the driver has signed out', async () => {
  const leave = () => {
    set('user', {})
    return plan
  }
  const { asked } = answerByPath({ ...fine, 'subscription/assign': leave })
  await find(TAXI)
  expect(asked('check_eligibility')).toEqual([])
  await find(TAXI)
  expect(asked('subscription/assign')).toHaveLength(1)
})

const subscribed = { partner_subscription_enable: 'Y' } as const
/**
 * It takes both flags to bind a courier to his areas: with service_area_enable alone, the case
 * below finds no error although he has no area.
 */
const restricted = { service_area_enable: 'Y', restrict_service_area: 'Y' } as const
const noArea = '4 No Service Area Assigned!\nPlease contact administrator!'
/**
 * Has the same id as the missing plan of a taxi driver, so the message alone tells them apart.
 */
const noFoodPlan = '1 No Subscription Assigned!\nPlease contact administrator!'

// The courier is outside in each case, but the region is looked at only if
// partner_subscription_enable is 'Y', so the cases with `restricted` alone report just the area.
// With both flags on, the order is area, plan, region. A refused question on the areas counts as
// having none and leaves the check complete.
test.each([
  ['a company without conditions', {}, {}, []],
  ['areas that bind nobody', { service_area_enable: 'Y' }, { service_area: {} }, []],
  ['no area', restricted, { service_area: { service_area: [] } }, [noArea]],
  ['a refused question on his areas', restricted, { service_area: refused(1) }, [noArea]],
  ['an area and a plan', { ...restricted, ...subscribed }, {}, ['4 Out of Service Area']],
  [
    'neither area nor plan',
    { ...restricted, ...subscribed },
    { 'partner/subscription': {}, service_area: {} },
    [noArea, noFoodPlan, '4 Out of Service Area'],
  ],
] as const)('a food courier outside the region with %s', async (_, flags, answers, found) => {
  setDelivery(flags)
  const { asked } = answerByPath({ ...fine, ...answers })
  expect(await find(FOOD, outside)).toEqual({ found, isComplete: true })
  expect(asked('check_eligibility')).toEqual([])
})

// With `service_area: {}` the first two cases find a missing area before the plan is asked for.
// The failure then discards what was collected, so a single error is left.
test.each([
  ['a refused question on his plan', { 'partner/subscription': refused(1) }, '1 No Subscription Assigned'],
  ['no answer on his plan', { 'partner/subscription': lost }, '5 Something went wrong'],
  ['no answer on his areas', { service_area: lost }, '5 Something went wrong'],
])('a food courier with %s reads only that', async (_, answers, found) => {
  setDelivery({ ...restricted, ...subscribed })
  answerByPath({ ...fine, service_area: {}, ...answers })
  expect(await find(FOOD)).toEqual({ found: [found], isComplete: false })
})

// The driver is inside the square each time, so the company and the service list decide. One
// fitting region is enough: '8' does not admit service 1, but the second region does. The space in
// '1, 8' must not matter.
test.each([
  ['a region for all services', [region('')], RENTAL, true],
  ['a region for taxis and parcels', [region('1, 8')], TAXI, true],
  ['a region for taxis and parcels', [region('1,8')], RENTAL, false],
  ['a region of another company', [region('', 'other')], TAXI, false],
  ['the second of two regions', [region('8'), region('1')], TAXI, true],
  ['no region', [], TAXI, false],
])('%s (%j) serves %i: %s', async (_, geofences, service, isServed) => {
  set('opearation_region', { geofences })
  answerByPath(fine)
  expect((await find(service)).found).toEqual(isServed ? [] : ['4 Out of Service Area'])
})

// Calls checkService directly, because `find` would replace an undefined place by `inside`. With a
// known place the same empty list of regions gives '4 Out of Service Area'.
test('a driver whose position is not known yet counts as inside the region', async () => {
  set('opearation_region', { geofences: [] })
  answerByPath(fine)
  expect((await checkService(TAXI, () => undefined)).errors).toEqual([])
})
