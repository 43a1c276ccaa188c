import { expect, test } from 'vitest'
import { addFontFamily } from './fontFaces'

test.each([
  ['Arabic', 'سيُعاد تشغيل التطبيق', 24],
  ['Persian', 'گزارش پشتیبانی', 24],
  ['Latin', 'Going online', 20],
])('a line of %s is about as high as in other languages', async (_, text, height) => {
  addFontFamily('probe', '400')
  await document.fonts.load('16px probe', text)
  const line = document.createElement('div')
  line.textContent = text
  line.style.font = '16px probe'
  document.body.append(line)
  await expect.poll(() => line.getBoundingClientRect().height).toBe(height)
})
