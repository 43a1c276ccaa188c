/*
 * Checks which forms open again after the page or the browser has ended. The restoring tests store
 * an entry as some build wrote it, set or clear the tab's note, and call `restoreForm` as a new
 * page would. The last test goes the other way and looks at what gets stored.
 */
import { beforeEach, expect, test } from 'vitest'
import { readSealed, writeSealed } from '#/platform/sealedStorage'
import { writeTabNote } from '#/platform/tabNotes'
import { forgetForm, formsToReopen, keepEntry, keptEntry, openForm, restoreForm } from './keptForm'

const form = (key: string) => ({
  route: { key, name: 'EditProfile' },
  isSignedIn: false,
  at: Date.now(),
  entries: { texts: { lastName: `of ${key}` } },
})

const ENTRY = 'form'

// The open forms live in the module, so they would stay for the next test.
beforeEach(forgetForm)

test.each([
  ['the first build, which knew of one form,', form('a'), ['a']],
  ['the build that kept a list', [form('a'), form('b')], ['a', 'b']],
  ['this build', { ...form('b'), beneath: [form('a')] }, ['a', 'b']],
])('the forms that %s has kept are restored', async (_, kept, keys) => {
  await writeSealed(ENTRY, kept)
  // The note must name the top form, which is the last key, or the forms would count as another
  // tab's and be dropped.
  writeTabNote('form', keys.at(-1) ?? null)
  await restoreForm()
  expect(formsToReopen().map(({ key }) => key)).toEqual(keys)
  for (const key of keys) expect(keptEntry(key, 'texts')).toEqual({ lastName: `of ${key}` })
})

const MINUTE = 60_000

// The limit is 30 minutes, measured from the top form's `at`: 29 pass, 31 do not.
test.each([
  ['a form that was left at the camera', { isAtCamera: true }, {}, 29, ['a', 'b']],
  ['but not half an hour later,', { isAtCamera: true }, {}, 31, []],
  ['any form, if the phone has lost photos before,', {}, { losesCameraPhotos: true }, 29, ['a', 'b']],
  ['no other form', {}, {}, 0, []],
])('after the whole browser has ended, %s comes back', async (_, entries, top, minutes, keys) => {
  const [lower, upper] = [form('a'), form('b')]
  const at = Date.now() - minutes * MINUTE
  await writeSealed(ENTRY, {
    ...upper,
    ...top,
    at,
    entries: { ...upper.entries, ...entries },
    beneath: [lower],
  })
  writeTabNote('form', null)
  await restoreForm()
  expect(formsToReopen().map(({ key }) => key)).toEqual(keys)
})

test('a phone that goes back to the first build still restores the top form', async () => {
  for (const key of ['a', 'b']) {
    openForm({ key, name: 'EditProfile' })
    keepEntry(key, 'texts', { lastName: `of ${key}` })
  }
  // `keepEntry` does not wait for its save, hence the poll. `toMatchObject` ignores the added
  // `beneath`.
  await expect.poll(() => readSealed(ENTRY)).toMatchObject({ ...form('b'), at: expect.any(Number) })
})
