/*
 * Compares the tables of pictures and flags with the files on disk, and loads each picture in the
 * browser to measure it. A file without a key fails just as a key without a file does.
 */
import type { ImageURISource } from 'react-native'
import { expect, test } from 'vitest'
import { CountryFlags } from './CountryFlags'
import { EditionPictures, Images } from './Images'

async function load({ uri = '' }: ImageURISource): Promise<HTMLImageElement> {
  const image = new Image()
  image.src = uri
  // `decode` rejects if the file is absent or damaged, and the message then names the picture.
  await image.decode().catch(() => expect.fail(`${uri} is no picture`))
  return image
}

const pictures = [...Object.values(Images), ...Object.values(CountryFlags)]

test('each picture file is shown by one of the keys', () => {
  // Only the paths are needed, so the glob's import functions are never called.
  const files = Object.keys(import.meta.glob('/res/{DriverImages,CountryFlags}/*.png'))
  const shown = new Set(pictures.map(({ uri }) => `/res${uri}`))
  expect([...shown].sort()).toEqual(files.sort())
})

test('every picture and flag exists, is not distorted, and is sharp on a phone', async () => {
  await Promise.all(
    pictures.map(async picture => {
      const { naturalWidth, naturalHeight } = await load(picture)
      const { uri, width = 0, height = 0 } = picture
      expect(naturalWidth / width, uri).toBeGreaterThanOrEqual(2)
      // The proportions may be off by less than two pixels: a flag shown at 32 by 24 whose file is
      // 64 wide must be about 48 high. A picture without a width fails here, because the division
      // by 0 gives no finite number.
      expect(Math.abs(naturalHeight - (naturalWidth * height) / width), uri).toBeLessThan(2)
    }),
  )
})

test('the edition brings its own pictures', async () => {
  for (const picture of Object.values(EditionPictures)) await load(picture)
})

test('keys that share a picture show the same one', () => {
  expect(Images.ic_SideMenuRateUsIcon.uri).toBe(Images.ic_SideRatingsIcon.uri)
  expect(Images.ic_cargo_icon.uri).toBe(Images.ic_parcel_icon.uri)
  expect(Images.ic_ReferBlackBx.uri).toBe(Images.ic_refer_black_box.uri)
  // @ts-expect-error a misspelt key does not compile
  expect(Images.ic_BackWhiteIkon).toBeUndefined()
})
