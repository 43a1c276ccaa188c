const utf8 = (text: string) => new TextEncoder().encode(text)

const toBase64 = (bytes: ArrayBuffer) => btoa(String.fromCharCode(...new Uint8Array(bytes)))

const toHex = (bytes: ArrayBuffer) =>
  Array.from(new Uint8Array(bytes), byte => byte.toString(16).padStart(2, '0')).join('')

export const sha512Hex = async (text: string) => toHex(await crypto.subtle.digest('SHA-512', utf8(text)))

export const sha1Base64 = async (text: string) => toBase64(await crypto.subtle.digest('SHA-1', utf8(text)))

export async function hmacSha256Base64(secret: string, text: string): Promise<string> {
  const key = await crypto.subtle.importKey('raw', utf8(secret), { name: 'HMAC', hash: 'SHA-256' }, false, [
    'sign',
  ])
  return toBase64(await crypto.subtle.sign('HMAC', key, utf8(text)))
}

/**
 * `ld` is the record, encrypted with a new AES key in counter mode. `lk` is that key with the counter's start, encrypted
 * with RSA.
 */
export async function sealInEnvelope(
  publicKeyPem: string,
  data: unknown,
): Promise<{ ld: string; lk: string }> {
  // Browsers lack this way to use RSA. The package that has it is large, so it is loaded only for a gateway that needs
  // it.
  const { pki, util } = (await import('node-forge')).default
  const k = crypto.getRandomValues(new Uint8Array(16))
  const [drawn = 0] = crypto.getRandomValues(new Uint32Array(1))
  const s = drawn % 255
  const key = await crypto.subtle.importKey('raw', k, 'AES-CTR', false, ['encrypt'])
  const counter = new Uint8Array(16).fill(s, 15)
  const ld = await crypto.subtle.encrypt(
    { name: 'AES-CTR', counter, length: 128 },
    key,
    utf8(JSON.stringify(data)),
  )
  const lk = pki.publicKeyFromPem(publicKeyPem).encrypt(JSON.stringify({ k: [...k], s }))
  return { ld: toHex(ld), lk: util.encode64(lk) }
}

/** Encrypts a short record with RSA-OAEP and SHA-256. The key (SPKI) and the result are in Base64. */
export async function sealForKey(publicKey: string, data: unknown): Promise<string> {
  const spki = Uint8Array.from(atob(publicKey), letter => letter.charCodeAt(0))
  const key = await crypto.subtle.importKey('spki', spki, { name: 'RSA-OAEP', hash: 'SHA-256' }, false, [
    'encrypt',
  ])
  return toBase64(await crypto.subtle.encrypt('RSA-OAEP', key, utf8(JSON.stringify(data))))
}
