import forge from 'node-forge'

const { cipher, util } = forge

/**
 * A record's JSON text under Triple DES in ECB mode, in Base64. The key's 24 characters are its bytes. Browsers lack this
 * cipher, and the package that has it is large: import this module only once a gateway asks for it.
 */
export function encrypt(key: string, data: unknown): string {
  const des = cipher.createCipher('3DES-ECB', util.createBuffer(key))
  des.start()
  des.update(util.createBuffer(JSON.stringify(data), 'utf8'))
  des.finish()
  return util.encode64(des.output.getBytes())
}
