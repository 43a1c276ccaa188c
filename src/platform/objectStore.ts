import { RunSettings } from '#/base/BuildSettings'
import { isSidelined } from './pageLock'

/** Milliseconds. A photo may take long on a weak network; a request without a body may not. */
const LONGEST_UPLOAD = 90_000
const LONGEST_ANSWER = 5000

/** What the store said against a request. */
export class StoreRefusal extends Error {}

const bucketAddress = () =>
  new URL(`${RunSettings.STORE_URL?.replace(/\/$/, '')}/${RunSettings.STORE_BUCKET}`, location.href).href

function addressOf(key: string): string {
  const segments = key.split('/')
  // The browser would resolve these, and the request would reach another object or the bucket itself.
  if (segments.some(segment => /^\.{0,2}$/.test(segment))) throw new Error(`"${key}" is no key`)
  return [bucketAddress(), ...segments.map(encodeURIComponent)].join('/')
}

async function sha256(bytes: BufferSource): Promise<string> {
  const digest = new Uint8Array(await crypto.subtle.digest('SHA-256', bytes))
  return Array.from(digest, byte => byte.toString(16).padStart(2, '0')).join('')
}

type Content = { headers?: Record<string, string>; body?: Uint8Array<ArrayBuffer> }

async function send(method: string, address: string, { headers, body }: Content = {}): Promise<void> {
  const { AwsClient } = await import('aws4fetch')
  const client = new AwsClient({
    service: 's3',
    region: RunSettings.STORE_REGION,
    accessKeyId: RunSettings.STORE_ACCESS_KEY_ID ?? '',
    secretAccessKey: RunSettings.STORE_SECRET_ACCESS_KEY ?? '',
  })
  const request = await client.sign(address, {
    method,
    body,
    headers: { ...headers, 'X-Amz-Content-Sha256': await sha256(body ?? new Uint8Array()) },
  })
  if (isSidelined()) throw new Error('Another page has taken over')
  const reply = await fetch(request, { signal: AbortSignal.timeout(body ? LONGEST_UPLOAD : LONGEST_ANSWER) })
  if (reply.ok) return
  const error = new DOMParser().parseFromString(await reply.text(), 'text/xml')
  throw new StoreRefusal(error.querySelector('Error > Message')?.textContent ?? '')
}

/** The build's bucket, spoken to as S3 with signature version 4. */
export const objectStore = {
  createBucket: async (): Promise<void> => send('PUT', bucketAddress()),
  /** Resolves with the address at which the object can be read. */
  async put(key: string, content: Content): Promise<string> {
    const address = addressOf(key)
    await send('PUT', address, content)
    return address
  },
  delete: async (key: string): Promise<void> => send('DELETE', addressOf(key)),
}
