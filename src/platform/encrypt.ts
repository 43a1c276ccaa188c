import forge from 'node-forge'

const { cipher, util } = forge

/**
 * Encrypts a record's JSON text with Triple DES in ECB mode. The 24 characters of the key are its bytes; the result is in
 * Base64. Browsers lack this cipher, and the package that has it is large: import this module only when a gateway needs
 * it.
 */
export function encrypt(key: string, data: unknown): string {
  const des = cipher.createCipher('3DES-ECB', util.createBuffer(key))
  des.start()
  des.update(util.createBuffer(JSON.stringify(data), 'utf8'))
  des.finish()
  return util.encode64(des.output.getBytes())
}
