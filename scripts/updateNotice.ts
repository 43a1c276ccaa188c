import { createPrivateKey, type KeyObject, sign } from 'node:crypto'
import type { Plugin } from 'vite'
import { readEnvironment } from './buildSettings.ts'
import { sortFiles } from './serviceWorkerPlugin.ts'

const FILE = 'update.json'

/**
 * If the build has the key that signs updates, this adds a signed notice with the files that running applications must
 * load for this build.
 */
export function updateNotice(): Plugin {
  let key: KeyObject | undefined
  let mandatory = false
  return {
    name: 'update-notice',
    apply: 'build',
    configResolved({ mode, root }) {
      const { UPDATE_PRIVATE_KEY, UPDATE_MANDATORY } = readEnvironment(mode, root)
      // A wrong key must show now: the notice is signed only after the last build has been deleted.
      if (UPDATE_PRIVATE_KEY)
        key = createPrivateKey({
          key: Buffer.from(UPDATE_PRIVATE_KEY, 'base64'),
          format: 'der',
          type: 'pkcs8',
        })
      mandatory = UPDATE_MANDATORY === 'Y'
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
        // Browsers expect the two halves of the signature one after the other, not in the usual envelope.
        const signature = sign('sha256', Buffer.from(notice), { key, dsaEncoding: 'ieee-p1363' })
        const source = JSON.stringify({ notice, signature: signature.toString('base64') })
        this.emitFile({ type: 'asset', fileName: FILE, source })
      },
    },
  }
}
