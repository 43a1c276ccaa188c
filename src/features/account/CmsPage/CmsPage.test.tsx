/*
 * Checks which address the content screen shows: the edition's own page where one is configured,
 * otherwise the one from the server.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { openScreen } from '#/testing/accountScreens'
import { changeEdition } from '#/testing/changeEdition'
import { stubServer } from '#/testing/stubServer'

const addressOf = (name: string) => `${location.origin}/res/${name}.txt`

afterEach(() => vi.restoreAllMocks())

test.each([
  ['terms_of_use', 'own-terms'],
  ['about_us', 'own-about'],
  ['privacy_policy', 'servers'],
] as const)("the page %s is the edition's own where it has one", async (pageName, shown) => {
  // No address is set for the privacy policy, so that case falls through to the server's answer.
  changeEdition({ cms_terms: addressOf('own-terms'), cms_about_us: addressOf('own-about') })
  // Type 2 makes `page_content` count as an address, not as markup.
  stubServer({ body: { status: 1, data: { cms_type: 2, page_content: addressOf('servers') } } })
  await openScreen('CmsPage', { title: 'Content', pageName })
  await expect.element(page.getByTitle('Content')).toHaveAttribute('src', addressOf(shown))
})
