import { createPrivateKey, sign } from 'node:crypto'
import { loadEnv, type Plugin } from 'vite'
import { sortFiles } from './serviceWorkerPlugin.ts'

const FILE = 'update.json'

/** With the key that signs updates at hand, a build says of itself what running applications need to load it ahead. */
export function updateNotice(): Plugin {
  let key = ''
  let mandatory = false
  return {
    name: 'update-notice',
    apply: 'build',
    configResolved({ mode, root }) {
      const env = loadEnv(mode, root, 'UPDATE_')
      key = env.UPDATE_PRIVATE_KEY ?? ''
      mandatory = env.UPDATE_MANDATORY === 'Y'
    },
    generateBundle: {
      // Once the chunks are as they will be written.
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
        // Browsers read the two halves of a signature side by side, not in the envelope that is usual elsewhere.
        const signature = sign('sha256', Buffer.from(notice), { key: privateKey, dsaEncoding: 'ieee-p1363' })
        const source = JSON.stringify({ notice, signature: signature.toString('base64') })
        this.emitFile({ type: 'asset', fileName: FILE, source })
      },
    },
  }
}
