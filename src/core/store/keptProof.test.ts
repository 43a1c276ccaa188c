/*
 * Runs one chain of changes through `keptProof` and then reads the sealed entry, so that queueing,
 * replacing and deleting are checked together.
 */
import { expect, test } from 'vitest'
import { readSealed, writeSealed } from '#/platform/sealedStorage'
import { forgetProof, keepProof, readProof } from './keptProof'

const cargo = (id: number) => ({ type: 9, id })
const draft = (note: string) => ({ note })

test('each job has its own proof on the phone, and the single one of an older version stays too', async () => {
  const old = { step: 'cargo,1,5,8', draft: draft('old') }
  // Must come before the first `keepProof`, because the module reads this entry only once.
  await writeSealed('proof', old)
  keepProof(cargo(2), 'cargo,2,9,5', draft('first'))
  keepProof(cargo(3), 'cargo,3,9,5', draft('other'))
  keepProof(cargo(2), 'cargo,2,5,8', draft('second'))
  forgetProof(cargo(3))
  expect(await readProof('cargo,1,5,8')).toEqual(draft('old'))
  // Polled, because the changes are queued and their writes are not awaited.
  await expect
    .poll(() => readSealed('proof'))
    .toEqual([old, { job: '9 2', step: 'cargo,2,5,8', draft: draft('second') }])
})
