/*
 * Renders the summary of a past job in a viewport 320 pixels wide and checks that the payment line
 * does not run off its sides.
 */
import { afterEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { mountAlone } from '#/testing/mount'
import { PastJobSummary } from './PastJob'

afterEach(() => page.viewport(390, 844))

test('on a narrow phone, the line that tells how a job was paid stays on the screen', async () => {
  await page.viewport(320, 568)
  await mountAlone(
    <PastJobSummary
      total={20}
      payment={{ mode: 1, walletId: 3 }}
      minutes={5}
      distance={2}
      picture={undefined}
      places={undefined}
    />,
  )
  const wallet = page.getByRole('img', { name: 'Wallet' })
  // Sentence and icon share a row, so a sentence that did not shrink could push the icon out,
  // which toBeVisible alone would not notice.
  for (const shown of [page.getByText(/^Payment made successfully by/), wallet]) {
    await expect.element(shown).toBeVisible()
    const { left, right } = shown.element().getBoundingClientRect()
    expect(left).toBeGreaterThanOrEqual(0)
    expect(right).toBeLessThanOrEqual(320)
  }
})
