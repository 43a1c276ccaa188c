import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import { type HtmlTagDescriptor, type Plugin, runnerImport } from 'vite'
import type { readBuildSettings } from './buildSettings.ts'
import type { listing } from './launchScreen.ts'

/** Runs one of the application's modules in the build. */
async function run<Module>(file: string, folder: string): Promise<Module> {
  const alias = { '#': resolve('src'), edition: resolve(folder, 'edition.ts') }
  const { module } = await runnerImport<Module>(resolve(file), { configFile: false, resolve: { alias } })
  return module
}

/**
 * The manifest, with which the page can be installed under the edition's name. The addresses in it are relative to its
 * own.
 */
function manifestOf({ name, colour, ground }: typeof listing) {
  const icon = (file: string, sizes: string, purpose: string) => ({
    src: `edition/${file}.png`,
    sizes,
    type: 'image/png',
    purpose,
  })
  return {
    name,
    short_name: name,
    start_url: '.',
    scope: '.',
    display: 'standalone',
    orientation: 'portrait',
    theme_color: colour,
    background_color: ground,
    icons: [
      icon('icon-192', '192x192', 'any'),
      icon('icon-512', '512x512', 'any'),
      icon('icon-maskable', '512x512', 'maskable'),
    ],
  }
}

/**
 * Bytes of the largest picture that is written into the page itself. With larger ones the page would take longer to
 * arrive.
 */
const SMALL_PICTURE = 8000

/** Puts the edition's name, colours, pictures and settings into the page. */
export function edition(build: ReturnType<typeof readBuildSettings>): Plugin {
  const folder = `editions/${build.edition}`
  const pictures = `${folder}/pictures`
  let base = '/'

  const readEdition = () => run<typeof import('./launchScreen.ts')>('scripts/launchScreen.ts', folder)
  const manifest = async () => JSON.stringify(manifestOf((await readEdition()).listing))

  /** The address of a picture, which is a GIF if the splash moves. */
  function addressOf(picture: string): string {
    const type = existsSync(`${pictures}/${picture}.gif`) ? 'gif' : 'png'
    const content = readFileSync(`${pictures}/${picture}.${type}`)
    if (content.length > SMALL_PICTURE) return `${base}edition/${picture}.${type}`
    return `data:image/${type};base64,${content.toString('base64')}`
  }

  return {
    name: 'edition',
    async configResolved(config) {
      if (!existsSync(`${folder}/edition.ts`))
        throw new Error(`No edition "${build.edition}": ${folder}/edition.ts is missing`)
      base = config.base
      if (config.command === 'serve') return
      // Without its words the edition would show the driver texts such as "{supportEmail}".
      const { missingWords } = await run<typeof import('./missingWords.ts')>(
        'scripts/missingWords.ts',
        folder,
      )
      if (missingWords.length > 0)
        throw new Error(`The edition ${build.edition} lacks these words: ${missingWords.join(', ')}`)
      // A missing picture must show now: the page is made only after the last build has been deleted.
      const { launchScreen } = await readEdition()
      launchScreen(addressOf)
    },
    configureServer({ middlewares }) {
      middlewares.use(async (request, response, next) => {
        const [address = ''] = (request.url ?? '').split('?')
        if (address === '/manifest.webmanifest') {
          response.setHeader('Content-Type', 'application/manifest+json')
          response.end(await manifest())
          return
        }
        const [, name, type] = /^\/edition\/([\w-]+\.(png|gif))$/.exec(address) ?? []
        if (!name || !existsSync(`${pictures}/${name}`)) return next()
        response.setHeader('Content-Type', `image/${type}`)
        response.end(readFileSync(`${pictures}/${name}`))
      })
    },
    async generateBundle() {
      this.emitFile({ type: 'asset', fileName: 'manifest.webmanifest', source: await manifest() })
      for (const name of readdirSync(pictures))
        this.emitFile({
          type: 'asset',
          fileName: `edition/${name}`,
          source: readFileSync(`${pictures}/${name}`),
        })
    },
    async transformIndexHtml(html) {
      const { launchScreen, listing } = await readEdition()
      const link = (rel: string, file: string) => ({
        tag: 'link',
        attrs: { rel, href: `${base}${file}` },
        injectTo: 'head' as const,
      })
      const tags: HtmlTagDescriptor[] = [
        { tag: 'title', children: listing.name, injectTo: 'head' },
        { tag: 'meta', attrs: { name: 'theme-color', content: listing.colour }, injectTo: 'head' },
        // For all that is drawn without the application's own components.
        { tag: 'style', children: `:root { --primary: ${listing.colour} }`, injectTo: 'head' },
        link('manifest', 'manifest.webmanifest'),
        link('icon', 'edition/icon-192.png'),
        link('apple-touch-icon', 'edition/icon-maskable.png'),
        {
          tag: 'script',
          attrs: { type: 'application/json', id: 'settings' },
          children: JSON.stringify(build.settings).replaceAll('<', '\\u003c'),
          injectTo: 'body-prepend',
        },
      ]
      return { html: html.replace('<div id="launch"></div>', () => launchScreen(addressOf)), tags }
    },
  }
}
