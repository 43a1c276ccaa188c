import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { RunSettings } from '#/base/BuildSettings'
import { Snackbar } from '#/ui/dialogs/Snackbar'
import { getS3FileName, uploadImageOnS3 } from './uploadImageOnS3'

beforeEach(() => {
  Object.assign(RunSettings, { STORE_URL: 'http://localhost/store', STORE_BUCKET: 'photos' })
  vi.spyOn(Date, 'now').mockReturnValue(1_700_000_000_999)
})
afterEach(() => void vi.restoreAllMocks())

test.each<[Parameters<typeof getS3FileName>, string]>([
  [['a.jpg', 'profile', 'driver'], '900/profile/driver/1700000000a.jpg'],
  [['../../a.jpg', 'parcel', 'driver', 81], '900/parcel/81/1700000000.._.._a.jpg'],
  [['scan.final.png', 'document', 'vehicle', 44, 3], '900/document/vehicle/44/document_3.png'],
  [['.scan', 'document', 'driver', 7, 3], '900/document/driver/7/document_3'],
])('%j gets the key %s', (given, key) => {
  expect(getS3FileName(...given)).toBe(key)
})

test('any file name reaches the store whole, also when the bucket cannot be made', async () => {
  const fetch = vi
    .spyOn(window, 'fetch')
    .mockRejectedValueOnce(new Error('Denied'))
    .mockResolvedValue(new Response())
  const address = await uploadImageOnS3({ fileName: 'ф"#.jpg', base64: btoa('photo') }, 'profile', 'driver')

  const request = fetch.mock.lastCall?.[0] as Request
  expect(address).toBe('http://localhost/store/photos/900/profile/driver/1700000000%D1%84%22%23.jpg')
  expect([request.method, request.url, await request.text()]).toEqual(['PUT', address, 'photo'])
  expect(request.headers.get('Content-Disposition')).toBe(
    'inline;filename="900/profile/driver/1700000000%D1%84%22#.jpg"',
  )
})

test("a refusal is shown and handed on in the store's words", async () => {
  const show = vi.spyOn(Snackbar, 'show')
  const refusal = async () => new Response('<Error><Message>Access Denied</Message></Error>', { status: 403 })
  vi.spyOn(window, 'fetch').mockImplementation(refusal)
  await expect(uploadImageOnS3({ fileName: 'a.jpg' }, 'profile', 'driver')).rejects.toBe('Access Denied')
  expect(show.mock.lastCall?.[0]).toMatchObject({ text: 'Access Denied' })
})
