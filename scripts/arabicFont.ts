import { readFile } from 'node:fs/promises'
import { basename } from 'node:path'
import { promisify } from 'node:util'
import { brotliCompress, brotliDecompressSync, constants } from 'node:zlib'
import type { Plugin } from 'vite'

/** Thousandths of the font's size, above and below the line on which the letters stand. */
const ABOVE = 1050
const BELOW = 450

const HEADER = 48
/** The numbers by which the format knows these tables. */
const HHEA = 2
const OS_2 = 6
const GLYF = 10
const LOCA = 11
const UNNUMBERED = 63

/** A font's tables lie one after the other in its compressed part. Returns where this begins, and where each table does. */
function findTables(font: Buffer): { start: number; offsets: Map<number, number> } {
  const offsets = new Map<number, number>()
  let start = HEADER
  let offset = 0
  const readLength = () => {
    for (let length = 0; ; ) {
      const byte = font.readUInt8(start++)
      length = length * 128 + (byte & 127)
      if (byte < 128) return length
    }
  }
  for (let left = font.readUInt16BE(12); left > 0; left--) {
    const flags = font.readUInt8(start++)
    const table = flags & 63
    if (table === UNNUMBERED) start += 4
    else offsets.set(table, offset)
    const length = readLength()
    const isOutline = table === GLYF || table === LOCA
    const isTransformed = flags >> 6 !== (isOutline ? 3 : 0)
    offset += isTransformed ? readLength() : length
  }
  return { start, offsets }
}

/** Writes the height of the lines into a font in the WOFF2 format. */
async function lowerLines(font: Buffer, quality: number): Promise<Buffer> {
  const { start, offsets } = findTables(font)
  const tables = brotliDecompressSync(font.subarray(start, start + font.readUInt32BE(20)))
  const hhea = offsets.get(HHEA)
  const os2 = offsets.get(OS_2)
  if (hhea === undefined || os2 === undefined) throw new Error('The Arabic font does not tell its height')
  // Each system reads another of these three pairs.
  for (const place of [hhea + 4, os2 + 68]) {
    tables.writeInt16BE(ABOVE, place)
    tables.writeInt16BE(-BELOW, place + 2)
  }
  tables.writeUInt16BE(ABOVE, os2 + 74)
  tables.writeUInt16BE(BELOW, os2 + 76)

  const packed = await promisify(brotliCompress)(tables, {
    params: { [constants.BROTLI_PARAM_QUALITY]: quality, [constants.BROTLI_PARAM_SIZE_HINT]: tables.length },
  })
  // The whole file is a multiple of four bytes long.
  const lowered = Buffer.alloc(Math.ceil((start + packed.length) / 4) * 4)
  font.copy(lowered, 0, 0, start)
  packed.copy(lowered, start)
  lowered.writeUInt32BE(lowered.length, 8)
  lowered.writeUInt32BE(packed.length, 20)
  return lowered
}

/**
 * Lowers the lines of the Arabic font by a third. It leaves room for stacked vowel signs, which our texts do not use. A
 * page could ask for lower lines itself, but Safari would not listen.
 */
export function arabicFont(): Plugin {
  let isBuild = false
  return {
    name: 'arabic-font',
    enforce: 'pre',
    configResolved({ command }) {
      isBuild = command === 'build'
    },
    load: {
      filter: { id: /\/noto-sans-arabic-[^/]*\.woff2$/ },
      async handler(file) {
        const font = await lowerLines(await readFile(file), isBuild ? 11 : 5)
        if (!isBuild) return `export default "data:font/woff2;base64,${font.toString('base64')}"`
        const asset = this.emitFile({ type: 'asset', name: basename(file), source: font })
        return `export default import.meta.ROLLUP_FILE_URL_${asset}`
      },
    },
  }
}
