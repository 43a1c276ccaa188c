import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { Images } from '#/config/look/Images'
import { MyNetworkImage } from './MyNetworkImage'

const photo = 'data:image/gif;base64,R0lGODlhAQABAAAAACwAAAAAAQABAAA='
const placeholder = Images.ic_default_user_image.uri

test.each([
  ['a picture that loads', photo, photo],
  ['a picture that is missing', 'data:image/png,broken', placeholder],
  ['no address', '', placeholder],
])('%s', async (_, uri, shown) => {
  const { rerender } = await render(<MyNetworkImage aria-label="Photo" source={{ uri }} />)
  const picture = page.getByAltText('Photo')
  await expect.element(picture).toHaveAttribute('src', shown)

  await rerender(<MyNetworkImage aria-label="Photo" source={{ uri: `${photo}#2` }} />)
  await expect.element(picture).toHaveAttribute('src', `${photo}#2`)
})
