import { StringTableSelector } from '#/strings/StringTableSelector'

const tables = Object.entries(StringTableSelector).map(async ([keyword, table]) => {
  const texts = Object.values(typeof table === 'function' ? await table() : table).join()
  return [...texts.matchAll(/\{[a-z]\w*\}/gi)].map(([word]) => `${word} in "${keyword}"`)
})

/** The words for which the edition's texts leave a place, but which its `edition.ts` does not give. */
export const missingWords = [...new Set((await Promise.all(tables)).flat())]
