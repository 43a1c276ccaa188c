import { RunSettings } from '#/base/BuildSettings'
import { isSidelined } from './pageLock'
import { serverTime } from './phoneClock'

/** Milliseconds that a request without a body may take. A photo takes as long as it needs. */
const LONGEST_ANSWER = 5000

/** The store has refused a request; the message is its reason. */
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

type Watch = {
  /** Cancels the upload. */
  signal?: AbortSignal
  /** Called with the share of the bytes that has been sent, from 0 to 1. */
  onProgress?: (share: number) => void
}

/** Sends a signed request like `fetch`, but reports the progress, which `fetch` cannot do. */
async function upload(
  { method, url, headers }: Request,
  body: BufferSource,
  { signal, onProgress }: Watch,
): Promise<Response> {
  signal?.throwIfAborted()
  const call = new XMLHttpRequest()
  return new Promise((resolve, reject) => {
    call.open(method, url)
    for (const [name, value] of headers) call.setRequestHeader(name, value)
    call.upload.onprogress = ({ loaded, total }) => onProgress?.(loaded / total)
    call.onload = () => resolve(new Response(call.responseText || null, { status: call.status }))
    // This event always comes last. After a reply the promise has resolved, and the rejection does nothing.
    call.onloadend = () => reject(new Error('The upload has ended without an answer'))
    signal?.addEventListener('abort', () => call.abort())
    call.send(body)
  })
}

async function send(
  method: string,
  address: string,
  { headers, body }: Content = {},
  watch: Watch = {},
): Promise<void> {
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
    // The store refuses a request whose time is far from its own, so the phone's clock must not decide.
    aws: { datetime: new Date(serverTime()).toISOString().replace(/[:-]|\.\d+/g, '') },
    headers: { ...headers, 'X-Amz-Content-Sha256': await sha256(body ?? new Uint8Array()) },
  })
  if (isSidelined()) throw new Error('Another page has taken over')
  const reply = body
    ? await upload(request, body, watch)
    : await fetch(request, { signal: AbortSignal.timeout(LONGEST_ANSWER) })
  if (reply.ok) return
  const error = new DOMParser().parseFromString(await reply.text(), 'text/xml')
  throw new StoreRefusal(error.querySelector('Error > Message')?.textContent ?? '')
}

/** Where photos are uploaded: the bucket that the build names, by the S3 protocol with signature version 4. */
export const objectStore = {
  createBucket: async (): Promise<void> => send('PUT', bucketAddress()),
  /** Resolves with the address at which the object can be read. */
  async put(key: string, content: Content, watch?: Watch): Promise<string> {
    const address = addressOf(key)
    await send('PUT', address, content, watch)
    return address
  },
  delete: async (key: string): Promise<void> => send('DELETE', addressOf(key)),
}
