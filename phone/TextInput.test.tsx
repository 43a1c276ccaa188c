import { TextInput } from 'react-native'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'

test('letters are never so small that an iPhone enlarges the page for them', async () => {
  await render(
    <>
      <TextInput aria-label="small" style={{ fontSize: 13 }} />
      <TextInput aria-label="plain" />
      <TextInput aria-label="large" style={[{ fontSize: 13 }, { fontSize: 20 }]} />
    </>,
  )
  const sizes = page
    .getByRole('textbox')
    .elements()
    .map(field => getComputedStyle(field).fontSize)
  expect(sizes).toEqual(['16px', '16px', '20px'])
})
