import { createPrivateKey, sign } from 'node:crypto'
import type { Plugin } from 'vite'
import { readEnvironment } from './buildSettings.ts'
import { sortFiles } from './serviceWorkerPlugin.ts'

const FILE = 'update.json'

/**
 * If the build has the key that signs updates, this adds a signed notice with the files that running applications must
 * load for this build.
 */
export function updateNotice(): Plugin {
  let key = ''
  let mandatory = false
  return {
    name: 'update-notice',
    apply: 'build',
    configResolved({ mode, root }) {
      const env = readEnvironment(mode, root)
      key = env.UPDATE_PRIVATE_KEY ?? ''
      mandatory = env.UPDATE_MANDATORY === 'Y'
    },
    generateBundle: {
      // After all other plugins, when the chunks are final.
      order: 'post',
      handler(_, bundle) {
        if (!key) return
        const sort = sortFiles(bundle)
        const chunks = Object.values(bundle)
          .filter(file => file.type === 'chunk')
          .filter(chunk => sort(chunk.fileName).held !== 'used')
        const notice = JSON.stringify({
          script: chunks.find(chunk => chunk.isEntry)?.fileName,
          mandatory,
          files: chunks.map(({ fileName, code }) => ({ path: fileName, size: Buffer.byteLength(code) })),
        })
        const privateKey = createPrivateKey({ key: Buffer.from(key, 'base64'), format: 'der', type: 'pkcs8' })
        // Browsers expect the two halves of the signature one after the other, not in the usual envelope.
        const signature = sign('sha256', Buffer.from(notice), { key: privateKey, dsaEncoding: 'ieee-p1363' })
        const source = JSON.stringify({ notice, signature: signature.toString('base64') })
        this.emitFile({ type: 'asset', fileName: FILE, source })
      },
    },
  }
}
