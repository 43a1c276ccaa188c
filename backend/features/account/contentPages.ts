/*
 * Serves the company's content pages, which are kept for each world by name. The application asks
 * for a page and learns whether it gets HTML or an address; the desk can overwrite what is stored.
 * For "about_us" nothing is stored at first, so the answer is the address of the second route
 * here.
 */
import type { DeskAction } from '../../core/DeskAction.ts'
import { file, refusal, success } from '../../core/http.ts'
import { otherOrigin } from '../../core/origins.ts'
import type { Route } from '../../core/Route.ts'
import { perWorld } from '../../core/World.ts'

const [HTML, ADDRESS] = [1, 2]

/**
 * The template opens the first paragraph and `join` the others; HTML lets the closing tags be left
 * out. The texts go in as they are, so they must already be HTML.
 */
const pageOf = (title: string, ...paragraphs: string[]) =>
  `<!doctype html><meta name="viewport" content="width=device-width"><title>${title}</title>
<body style="margin:16px;font:16px/1.5 sans-serif;color:#212121"><h1>${title}</h1><p>${paragraphs.join('<p>')}`

/**
 * The company's pages, each as HTML or as an address. The page "about_us" is on the company's site until another one is
 * written at the desk.
 */
const pagesIn = perWorld(
  () =>
    new Map([
      [
        'terms_of_use',
        pageOf(
          'Terms of use',
          'You drive at your own hours, with a valid licence and insurance.',
          'The company keeps the commission that your plan names.',
        ),
      ],
      [
        'privacy_policy',
        pageOf(
          'Privacy policy',
          'Your position is recorded while you are online, and at no other time.',
          'You can delete your account under My Profile.',
        ),
      ],
    ]),
)

export const contentRoutes: Route[] = [
  {
    method: 'GET',
    for: 'application',
    path: 'v3.2/base/cmspages',
    needs: ['company_id', 'page_name'],
    answer(world, request) {
      const name = String(request.params.page_name)
      // Built for each request, because the origin depends on the request.
      const site = name === 'about_us' ? `${otherOrigin(world, request)}/api/site/about` : undefined
      // A stored page wins, even an empty one, since `??` passes over only a missing value.
      const page_content = pagesIn(world).get(name) ?? site
      if (page_content === undefined) return refusal('There is no such page')
      // The kind is told by a "<" alone: "<h1>New terms</h1>" counts as HTML, but plain text
      // without any tag would go out as an address.
      return success({ cms_type: page_content.includes('<') ? HTML : ADDRESS, page_content })
    },
  },
  {
    method: 'GET',
    for: 'anyone',
    path: 'site/about',
    answer: () => file('text/html', pageOf('About us', 'We carry the people and the parcels of our town.')),
  },
]

export const writePage: DeskAction = {
  name: 'content-page',
  label: 'Write a content page',
  fields: () => ({ page: 'terms_of_use', content: '<h1>New terms</h1>' }),
  labels: { content: 'HTML, or an address' },
  choices: { page: ['terms_of_use', 'privacy_policy', 'about_us'] },
  run(world, { page = '', content = '' }) {
    pagesIn(world).set(page, content)
  },
}
