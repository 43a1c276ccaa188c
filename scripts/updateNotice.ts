import { createPrivateKey, createPublicKey, type KeyObject, sign } from 'node:crypto'
import type { Plugin } from 'vite'
import { readEnvironment } from './buildSettings.ts'
import { sortFiles } from './serviceWorkerPlugin.ts'

const FILE = 'update.json'

/** Says why phones will not take an update, if the build's keys show it. */
function findFault(env: ReturnType<typeof readEnvironment>, key?: KeyObject): string | undefined {
  if (!env.UPDATE_KEY_ANDROID && !env.UPDATE_KEY_IOS) return undefined
  if (!key)
    return 'Without UPDATE_PRIVATE_KEY nothing signs this build, so phones with an update key will not take it.'
  const plain = (base64 = '') => base64.replace(/[\s=]/g, '')
  const own = createPublicKey(key).export({ format: 'der', type: 'spki' }).toString('base64')
  if (plain(env.UPDATE_PUBLIC_KEY) === plain(own)) return undefined
  return (
    'UPDATE_PUBLIC_KEY does not belong to UPDATE_PRIVATE_KEY, so phones with this build will refuse all that this ' +
    'private key signs. That is right only in the one release with which the keys change.'
  )
}

/**
 * If the build has the key that signs updates, this adds a signed notice with the files that running applications must
 * load for this build.
 */
export function updateNotice(): Plugin {
  let key: KeyObject | undefined
  let mandatory = false
  let fault: string | undefined
  return {
    name: 'update-notice',
    apply: 'build',
    configResolved({ mode, root }) {
      const env = readEnvironment(mode, root)
      const { UPDATE_PRIVATE_KEY, UPDATE_MANDATORY } = env
      // A wrong key must show now: the notice is signed only after the last build has been deleted.
      if (UPDATE_PRIVATE_KEY)
        key = createPrivateKey({
          key: Buffer.from(UPDATE_PRIVATE_KEY, 'base64'),
          format: 'der',
          type: 'pkcs8',
        })
      mandatory = UPDATE_MANDATORY === 'Y'
      fault = findFault(env, key)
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
    closeBundle: {
      // The list of the build's files would push an earlier warning out of sight.
      order: 'post',
      sequential: true,
      handler(error) {
        if (!error && fault) this.warn(fault)
      },
    },
  }
}
