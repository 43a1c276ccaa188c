import { createHash, createHmac } from 'node:crypto'
import type { Cell } from './Feature.ts'
import { type ApiRequest, file, type Reply } from './http.ts'
import type { Route } from './Route.ts'
import { perWorld, type World } from './World.ts'

type StoredObject = { bytes: Buffer; type: string; disposition: string; isPublic: boolean }

/** The stored objects by key. They stay in memory, so a key never becomes a path on the disk. */
const objectsIn = perWorld(() => new Map<string, StoredObject>())

const MOST_SKEW = 15 * 60_000
const AUTHORIZATION = /^AWS4-HMAC-SHA256 Credential=([^,]+), ?SignedHeaders=([^,]+), ?Signature=(\w+)$/

const failure = (status: number, code: string, message: string): Reply => ({
  ...file('application/xml', `<Error><Code>${code}</Code><Message>${message}</Message></Error>`),
  status,
})

const done = (status: number): Reply => ({ status, body: '', headers: {} })

const sha256 = (data: string | Buffer) => createHash('sha256').update(data).digest('hex')
const hmac = (key: string | Buffer, data: string) => createHmac('sha256', key).update(data).digest()

const canonical = (segment: string) =>
  encodeURIComponent(decodeURIComponent(segment)).replace(
    /[!'()*]/g,
    sign => `%${sign.charCodeAt(0).toString(16).toUpperCase()}`,
  )

/** Checks a request by signature version 4, against the build's key pair. */
function faultOfSignature({ build }: World, { method, path, headers, bytes }: ApiRequest): Reply | undefined {
  const { STORE_ACCESS_KEY_ID, STORE_SECRET_ACCESS_KEY, STORE_REGION } = build.settings
  const [, credential, signedHeaders = '', signature] = AUTHORIZATION.exec(headers.authorization ?? '') ?? []
  const names = signedHeaders.split(';')
  const time = String(headers['x-amz-date'])
  const scope = [time.slice(0, 8), STORE_REGION, 's3', 'aws4_request']
  const isUnsigned = (name: string) => /^(host$|x-amz-)/.test(name) && !names.includes(name)
  if (credential !== [STORE_ACCESS_KEY_ID, ...scope].join('/') || Object.keys(headers).some(isUnsigned))
    return failure(403, 'AccessDenied', 'Access Denied')

  const payload = String(headers['x-amz-content-sha256'])
  const request = [
    method,
    path.split('/').map(canonical).join('/'),
    '',
    ...names.map(name => `${name}:${String(headers[name]).replace(/\s+/g, ' ')}`),
    '',
    signedHeaders,
    payload,
  ].join('\n')
  const key = scope.reduce<string | Buffer>(hmac, `AWS4${STORE_SECRET_ACCESS_KEY}`)
  const signed = ['AWS4-HMAC-SHA256', time, scope.join('/'), sha256(request)].join('\n')
  if (hmac(key, signed).toString('hex') !== signature)
    return failure(403, 'SignatureDoesNotMatch', 'The request signature does not match.')
  if (payload !== 'UNSIGNED-PAYLOAD' && payload !== sha256(bytes ?? ''))
    return failure(400, 'XAmzContentSHA256Mismatch', 'The content is not the one that was signed.')
  const sentAt = Date.parse(time.replace(/^(....)(..)(..)T(..)(..)/, '$1-$2-$3T$4:$5:'))
  if (Math.abs(Date.now() - sentAt) <= MOST_SKEW) return undefined
  return failure(403, 'RequestTimeTooSkewed', 'The time of the request is too far from the current time.')
}

type Answer = (objects: Map<string, StoredObject>, key: string, request: ApiRequest) => Reply

const storeRoute = (method: Route['method'], path: string, answer: Answer): Route => ({
  method,
  path,
  for: 'anyone',
  answer(world, request) {
    if (request.params.bucket !== world.build.settings.STORE_BUCKET)
      return failure(404, 'NoSuchBucket', 'The bucket does not exist.')
    const fault = method === 'GET' ? undefined : faultOfSignature(world, request)
    return fault ?? answer(objectsIn(world), decodeURIComponent(String(request.params.key)), request)
  },
})

export const storeRoutes: Route[] = [
  storeRoute('PUT', '/store/:bucket', () => done(200)),
  storeRoute('PUT', '/store/:bucket/*key', (objects, key, { bytes = Buffer.of(), headers }) => {
    objects.set(key, {
      bytes,
      type: headers['content-type'] ?? 'application/octet-stream',
      disposition: headers['content-disposition'] ?? 'inline',
      isPublic: headers['x-amz-acl'] === 'public-read',
    })
    return done(200)
  }),
  storeRoute('GET', '/store/:bucket/*key', (objects, key) => {
    const object = objects.get(key)
    // A private object gets the same answer as a missing one: a caller who may not list the bucket must not find out
    // which keys exist.
    if (!object?.isPublic) return failure(403, 'AccessDenied', 'Access Denied')
    return file(object.type, object.bytes, {
      'Content-Disposition': object.disposition,
      // Here the store has the same origin as the application, so nothing that was uploaded may run as a page.
      'Content-Security-Policy': 'sandbox',
    })
  }),
  storeRoute('DELETE', '/store/:bucket/*key', (objects, key) => {
    objects.delete(key)
    return done(204)
  }),
]

/** A cell with a link to a stored picture. An address outside this store stays a text. */
export function pictureCell(text: string, address: unknown): Cell {
  const path = /^https?:\/\/[^/]+(\/store\/[^?#]+)$/.exec(String(address))?.[1]
  return path ? { text, href: path } : String(address ?? '')
}
