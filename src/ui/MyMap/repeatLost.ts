import type {
  GeoJSONSource,
  Map as MapLibre,
  MapSourceDataEvent,
  SpriteSpecification,
  VectorTileSource,
} from 'maplibre-gl'

/** Milliseconds until the map asks again for what the network has kept from it. */
const PAUSE = 4000

type LoadError = Error & { status?: number }
type Failure = { error: LoadError } & Partial<Pick<MapSourceDataEvent, 'sourceId' | 'tile'>>

/** Loads a source again: the list of its tiles, or the data of one without tiles. */
function reload(source: VectorTileSource | GeoJSONSource): void {
  if (source.type === 'geojson') source.setData(source.serialize().data)
  // A picture has an address, too, but no such function.
  else if (source.url) source.setUrl?.(source.url)
}

/**
 * Loads the style's icons. Has the map ask again for these, for tiles and for lists of tiles that it did not get because
 * of the network, as in a tunnel. By itself it asks only once. An answer of the server counts, whatever it says.
 */
export function repeatLost(map: MapLibre, signal: AbortSignal, icons?: SpriteSpecification): void {
  /** Their answer could not be read. It may have been torn off, but asked for a second time it is the server's word. */
  const unread = new WeakSet<object>()

  function isLost({ status }: LoadError, asked: object): boolean {
    // The library's code for a request that got no answer.
    if (status === 0) return true
    if (status || unread.has(asked)) return false
    unread.add(asked)
    return true
  }

  const later = (act: () => void) => setTimeout(() => signal.aborted || act(), PAUSE)

  // The map's own function takes only one sheet of icons.
  const loadIcons = (sheets: SpriteSpecification) =>
    map.style.setSprite(sheets, {}, (error?: LoadError) => {
      if (error && isLost(error, map)) later(() => loadIcons(sheets))
    })
  if (icons) loadIcons(icons)

  map.on('error', event => {
    const { error, sourceId = '', tile } = event as unknown as Failure
    const asked = tile ?? map.getSource(sourceId)
    if (!asked || !isLost(error, asked)) return
    later(() => {
      // The screen may have removed what it had drawn.
      const source = map.getSource<VectorTileSource | GeoJSONSource>(sourceId)
      if (source && tile) map.refreshTiles(sourceId, [tile.tileID.canonical])
      else if (source) reload(source)
    })
  })
}
