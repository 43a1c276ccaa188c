import { expect } from 'vitest'
import { button } from './controls'

/** For tests: what a mocked photo picker gives. */
export const newPhoto = {
  uri: 'data:image/gif;base64,R0lGODlhAQABAAAAACwAAAAAAQABAAA=',
  fileName: 'new.jpg',
  base64: '',
}

/** Takes a photo of the driver. A form has it only once it shows it. */
export async function takePhoto(): Promise<void> {
  await button('Profile photo').click()
  await expect.element(button('Profile photo')).toContainHTML(newPhoto.uri)
}
