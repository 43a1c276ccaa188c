/** Compresses a file, and keeps its type. `undefined` in a browser that cannot compress. */
export async function gzip(file: Blob): Promise<Blob | undefined> {
  if (typeof CompressionStream === 'undefined') return undefined
  const bytes = file.stream().pipeThrough(new CompressionStream('gzip'))
  return new Response(bytes, { headers: { 'Content-Type': file.type } }).blob()
}
