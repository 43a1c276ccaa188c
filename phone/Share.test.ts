import { Share } from 'react-native'
import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'

const { userAgent, maxTouchPoints } = navigator

const setPhone = (members: PropertyDescriptorMap) =>
  vi.stubGlobal(
    'navigator',
    Object.create(navigator, {
      userAgent: { value: userAgent },
      maxTouchPoints: { value: maxTouchPoints },
      ...members,
    }),
  )

afterEach(() => {
  vi.unstubAllGlobals()
  for (const dialog of document.querySelectorAll('dialog')) dialog.remove()
})

test('if the driver closes the share sheet, nothing is shared, but that is no error', async () => {
  const share = vi.fn().mockRejectedValueOnce(new DOMException('', 'AbortError'))
  setPhone({ share: { value: share } })
  await expect(Share.share({ message: 'Hi' })).resolves.toEqual({ action: 'dismissedAction' })
  share.mockRejectedValueOnce(new Error('Broken'))
  await expect(Share.share({ message: 'Hi' })).rejects.toThrow('Broken')
})

test.each([true, false])(
  'without a share sheet the text is shown, and copied if that is allowed: %s',
  async may => {
    const writeText = vi.fn(async () => {
      if (!may) throw new Error('Not allowed')
    })
    setPhone({ share: { value: undefined }, clipboard: { value: { writeText } } })
    await Share.share({ message: 'Follow me' }, { dialogTitle: 'Share your trip' })
    expect(writeText).toHaveBeenCalledWith('Follow me')
    const dialog = page.getByRole('alertdialog', { name: 'Share your trip' })
    await expect.element(dialog).toHaveTextContent('Follow me')
    expect(dialog.element().textContent?.includes('Copied')).toBe(may)
  },
)

test('a page without a clipboard shows the text', async () => {
  setPhone({ share: { value: undefined }, clipboard: { value: undefined } })
  await Share.share({ message: 'Follow me' })
  await expect.element(page.getByRole('alertdialog')).toHaveTextContent('Follow me')
})
