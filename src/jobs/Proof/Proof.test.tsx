/*
 * Runs the proof screen and the signature pad together in a navigation stack, with the photo
 * picker replaced by a mock. The helper open mounts both, goes to the proof with an optional draft
 * and returns the mocked callbacks, by which the tests judge what the caller hears. Leaving out
 * onAllSubmit asks for a single proof.
 */
import { afterEach, expect, type Mock, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { ProofDraft } from '#/core/records/delivery'
import { mountStack } from '#/testing/mount'
import { openRoutes } from '#/testing/openRoutes'
import { pickPhoto } from '#/ui/photos/PhotoPicker'
import { ESignature } from './ESignature'
import { ParcelSelectImage } from './ParcelSelectImage'

vi.mock('#/ui/photos/PhotoPicker', () => ({ pickPhoto: vi.fn() }))

/**
 * The config is one shared object, so a test that changes it would affect the next if afterEach
 * did not set it back.
 */
const edition: { parcelImageOptional: boolean } = EditionConfig
const button = (name: string) => page.getByRole('button', { name, exact: true })
const photo = { base64: 'AAAA', fileName: 'a.jpg' }
/**
 * The line break must be gone when the signature is handed over: the test of the full proof
 * expects BBBB.
 */
const signature = 'BB\nBB'

async function open(draft?: ProofDraft, onAllSubmit?: Mock) {
  const heard = { onChange: vi.fn(), onSubmitClicked: vi.fn(), onAllSubmit }
  vi.mocked(pickPhoto).mockImplementation(onPhoto => onPhoto({ ...photo, uri: '' }))
  await mountStack({ ParcelSelectImage, ESignature })
  NavigationService.navigate('ParcelSelectImage', { draft, ...heard })
  return heard
}

afterEach(() => {
  edition.parcelImageOptional = true
})

test.each([
  ['in an edition that asks for one proof', true],
  ['in any edition, for a caller that takes one proof,', false],
])(
  '%s the later one of photo and signature is handed over, once the screen has closed',
  async (_, isOptional) => {
    edition.parcelImageOptional = isOptional
    const { onSubmitClicked } = await open({ photo })
    // The mock returns the routes that are open at the moment of the call, so finding Home alone
    // below shows that the proof had closed by then.
    onSubmitClicked.mockImplementation(openRoutes)
    await button('Upload Signature').click()
    await page.getByRole('img', { name: 'E-Sign' }).click()
    await button('DONE').click()
    await button('NEXT').click()
    // The draft's photo was a.jpg, so a .png name means that the signature has taken its place.
    expect(onSubmitClicked).toHaveBeenCalledExactlyOnceWith({
      base64: expect.stringMatching(/^iVBOR/),
      fileName: expect.stringMatching(/^\d{13}\.png$/),
    })
    expect(onSubmitClicked).toHaveReturnedWith(['Home'])
  },
)

test('after the signature pad was cleared there is no signature', async () => {
  const { onChange } = await open()
  await button('Upload Signature').click()
  await page.getByRole('img', { name: 'E-Sign' }).click()
  await button('CLEAR').click()
  await button('DONE').click()
  // With nothing drawn, DONE leaves the pad open.
  expect(openRoutes()?.at(-1)).toBe('ESignature')
  expect(onChange).not.toHaveBeenCalled()
})

test('a full proof needs a note that is not blank, and the note is handed over as it was typed', async () => {
  edition.parcelImageOptional = false
  const { onAllSubmit } = await open({ signature }, vi.fn())
  await button('Upload Image').click()
  await page.getByRole('textbox').fill('  ')
  // Photo and signature are both there by now, so it is the blank note that keeps NEXT away.
  await expect.element(button('NEXT')).not.toBeInTheDocument()
  await page.getByRole('textbox').fill(' Sealed ')
  await button('NEXT').click()
  expect(onAllSubmit).toHaveBeenCalledWith(photo, expect.objectContaining({ base64: 'BBBB' }), ' Sealed ')
})

test('going back drops what the driver has added, but not what the screen opened with', async () => {
  const { onChange, onSubmitClicked } = await open({ signature })
  await button('Upload Image').click()
  await button('Back').click()
  // The new photo first replaces the signature, as a single proof holds one of them; going back
  // then reports the draft again.
  expect(onChange.mock.calls).toEqual([[{ photo }], [{ signature }]])
  expect(onSubmitClicked).not.toHaveBeenCalled()
})
