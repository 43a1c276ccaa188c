import type { Map as MapLibre, StyleSpecification } from 'maplibre-gl'
import { RunSettings } from '#/base/BuildSettings'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { untilLoaded } from '#/platform/untilLoaded'
import { defaultMapStyle, dressStyle, type StyleRule } from './mapStyle'
import { repeatLost } from './repeatLost'
import { lowestOnTop } from './useDrawing'

async function fetchStyle(address: string): Promise<StyleSpecification> {
  const reply = await fetch(address)
  if (!reply.ok) throw new Error(`The map's style answered ${reply.status}`)
  return reply.json()
}

/**
 * Adds land and streets to the map, beneath the lines and areas that are already there, and the names above them. Waits
 * for a connection if there is none.
 */
export async function drawBase(
  map: MapLibre,
  signal: AbortSignal,
  rules: readonly StyleRule[] = defaultMapStyle,
): Promise<void> {
  const { MAP_STYLE_URL } = RunSettings
  if (!MAP_STYLE_URL) throw new Error('The build names no style for the map')
  const style = await untilLoaded(() => fetchStyle(MAP_STYLE_URL), signal)
  const { sources, layers, glyphs, sprite } = dressStyle(style, EditionConfig.customTaxiHome ? [] : rules)
  if (glyphs) map.setGlyphs(glyphs)
  repeatLost(map, signal, sprite)
  for (const [id, source] of Object.entries(sources)) map.addSource(id, source)
  const [lowestDrawing] = map.getLayersOrder()
  for (const layer of layers) map.addLayer(layer, layer.type === 'symbol' ? lowestOnTop(map) : lowestDrawing)
}
