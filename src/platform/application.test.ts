import { expect, test } from 'vitest'
import { openTestPage } from '../../phone/testing/openTestPage'

type Application = typeof import('./application')

test('leaving the application ends all its work; a press on the empty page opens it again', async () => {
  const { page, module, opened, close } = await openTestPage<Application>(
    new URL('./application.ts', import.meta.url).href,
  )
  const { body } = page.document
  const ended: string[] = []
  body.append('a screen')
  module.onExit(() => ended.push('link'))
  module.onExit(() => ended.push('released'))()
  module.onExit(() => {
    throw new Error('cannot end')
  })
  module.exitApp()
  module.exitApp()
  expect(ended).toEqual(['link'])
  expect(body.textContent).not.toContain('a screen')

  const again = opened()
  body.querySelector('button')?.click()
  await again
  close()
})
