/*
 * Checks the past that a new world invents for its sample driver, directly in the backend and
 * without a browser. `begin` fixes the date before it makes the world, and the tests then read the
 * ledger: once for its extent, once to see that neither the day of the start nor earlier questions
 * or settings change a week.
 */
import { afterEach, expect, test, vi } from 'vitest'
import '../backend/features'
import { companyIn } from '../backend/core/company'
import { driverWithId } from '../backend/core/drivers'
import { type Build, worldNamed } from '../backend/core/World'
import { jobsBetween, jobWithId } from '../backend/jobs/history'
import { isOver, jobsIn } from '../backend/jobs/Job'
import { ledgerOf } from '../backend/jobs/ledger'

afterEach(() => vi.useRealTimers())

function begin(name: string, time: string) {
  vi.setSystemTime(time)
  const world = worldNamed(name, { texts: { COMPANY_ID: '1', APP_NAME: 'Sample' }, settings: {} } as Build)
  return [world, driverWithId(world, 1)] as const
}

test('the sample driver has a year in five services, which ends yesterday and is on no list of open jobs', () => {
  const [world, driver] = begin('year', '2031-06-11T09:00')
  const ledger = ledgerOf(world, driver)
  expect(new Set(ledger.map(({ job }) => job.service.type))).toEqual(new Set([1, 2, 7, 8, 9]))
  expect(ledger[0]?.time).toBeLessThan(Date.parse('2030-06-12T00:00'))
  // An empty ledger would give the time 0, whose day is never the 10th, so it fails here.
  expect(new Date(ledger.at(-1)?.time ?? 0).getDate()).toBe(10)
  // Written this way round, the filter also catches an amount that is NaN.
  expect(ledger.filter(({ amount }) => !(amount > 0))).toEqual([])
  expect(jobsBetween(world, driver, {}).every(job => isOver(job) && jobWithId(world, job.id) === job)).toBe(
    true,
  )
  expect(jobsIn(world)).toEqual([])
  expect(ledgerOf(world, driverWithId(world, 2))).toEqual([])
})

test('a week is the same at every start, whatever was asked or set before', () => {
  const week = { since: Date.parse('2031-06-02T00:00'), until: Date.parse('2031-06-09T00:00') }
  const read = (...owner: ReturnType<typeof begin>) =>
    ledgerOf(...owner, week).map(({ job, ...takings }) => [job.service.type, takings])
  const first = read(...begin('first', '2031-06-11T09:00'))
  const [world, driver] = begin('second', '2031-06-20T23:00')
  companyIn(world).settings.taxes = 'Y'
  ledgerOf(world, driver, { since: Date.parse('2031-06-06T00:00') })
  // Without this, two empty weeks would count as equal.
  expect(first.length).toBeGreaterThan(30)
  expect(read(world, driver)).toEqual(first)
})
