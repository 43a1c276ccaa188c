import { expect } from 'vitest'
import { journey } from './journey'

journey('opens', async ({ page, desk }) => {
  await page.goto('/')
  await page.getByText('Hello').waitFor()
  expect(await desk.log()).toEqual([])
})
