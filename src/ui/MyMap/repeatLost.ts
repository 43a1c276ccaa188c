import type {
  GeoJSONSource,
  Map as MapLibre,
  MapSourceDataEvent,
  SpriteSpecification,
  VectorTileSource,
} from 'maplibre-gl'

/** Milliseconds until the map asks again for what the network has kept from it. */
const PAUSE = 4000

/** What has failed. Without a source it is one of the style's sheets of icons; without a tile, the source itself. */
type Failure = { error: { status?: number } } & Partial<Pick<MapSourceDataEvent, 'sourceId' | 'tile'>>

/** Loads a source again: the list of its tiles, or the data of one without tiles. */
function reload(map: MapLibre, id: string): void {
  const source = map.getSource<VectorTileSource | GeoJSONSource>(id)
  if (source?.type === 'geojson') source.setData(source.serialize().data)
  else if (source?.url) source.setUrl(source.url)
}

/**
 * Has the map ask again for tiles, lists of tiles and icons that it did not get because of the network, as in a tunnel. By
 * itself it asks only once. An answer of the server counts, whatever it says.
 */
export function repeatLost(map: MapLibre, signal: AbortSignal, icons?: SpriteSpecification): void {
  /** Their answer could not be read. It may have been torn off, but asked for a second time it is the server's word. */
  const unread = new WeakSet<object>()

  function isLost({ error, sourceId = '', tile }: Failure): boolean {
    // The library's code for a request that got no answer.
    if (error.status === 0) return true
    const asked = tile ?? map.getSource(sourceId) ?? map
    if (error.status || unread.has(asked)) return false
    unread.add(asked)
    return true
  }

  map.on('error', event => {
    const failure = event as unknown as Failure
    if (!isLost(failure)) return console.log('A part of the map is missing', failure.error)
    const { sourceId, tile } = failure
    setTimeout(() => {
      if (signal.aborted) return
      if (tile && sourceId) map.refreshTiles(sourceId, [tile.tileID.canonical])
      else if (sourceId) reload(map, sourceId)
      else if (icons) map.style.setSprite(icons)
    }, PAUSE)
  })
}
