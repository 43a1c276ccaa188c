import { I18nManager, Text } from 'react-native'
import { expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-react'

const x = (node: ChildNode | null | undefined, text: string) => {
  const range = document.createRange()
  const start = node?.textContent?.indexOf(text) ?? -1
  range.setStart(node as ChildNode, start)
  range.setEnd(node as ChildNode, start + text.length)
  return range.getBoundingClientRect().left
}

test.for([
  ['an Arabic sentence with a Latin word in front', 'OTP غير صحيح تماما', 'OTP', 'غير', false],
  ['an English sentence with a translated word', 'Please enter your الاسم before', 'Please', 'before', true],
  ['a number with its sign after an Arabic word', 'رحلة #5001', '#', '5001', true],
  ['a phone number after a Hebrew word', 'טלפון: +972 50', '+', '50', true],
] as const)('%s is read in its own direction', async ([, sentence, first, next, isLeftToRight]) => {
  vi.spyOn(I18nManager, 'isRTL', 'get').mockReturnValue(true)
  const { container } = await render(<Text>{sentence}</Text>)
  const node = [...(container.querySelector('[dir]')?.childNodes ?? [])].find(({ textContent }) =>
    textContent?.includes(next),
  )
  expect(x(node, first) < x(node, next)).toBe(isLeftToRight)
})

test.for([false, true])(
  'an object among the texts is left out, and the rest still shows (from right to left: %s)',
  async isRTL => {
    vi.spyOn(I18nManager, 'isRTL', 'get').mockReturnValue(isRTL)
    const strange = { a: 1 } as unknown as string
    const { container } = await render(
      <>
        <Text>{strange}</Text>
        <Text>
          Vehicle type {[strange]} {strange} <Text>A</Text>
        </Text>
      </>,
    )
    expect(container.textContent).toBe('Vehicle type   A')
  },
)
