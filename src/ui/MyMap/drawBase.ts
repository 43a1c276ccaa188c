import type { Map as MapLibre, StyleSpecification } from 'maplibre-gl'
import { RunSettings } from '#/config/BuildSettings'
import { EditionConfig } from '#/config/EditionConfig'
import { untilLoaded } from '#/platform/untilLoaded'
import { defaultMapStyle, dressStyle, type StyleRule } from './mapStyle'

async function fetchStyle(): Promise<StyleSpecification> {
  const reply = await fetch(RunSettings.MAP_STYLE_URL ?? '')
  if (!reply.ok) throw new Error(`The map's style answered ${reply.status}`)
  return reply.json()
}

/** Draws land and streets under what is drawn already, and their names above it, as soon as there is a connection. */
export async function drawBase(
  map: MapLibre,
  rules: readonly StyleRule[] = defaultMapStyle,
  signal: AbortSignal,
): Promise<void> {
  const style = await untilLoaded(fetchStyle, signal)
  const { sources, layers, glyphs, sprite } = dressStyle(style, EditionConfig.customTaxiHome ? [] : rules)
  if (glyphs) map.setGlyphs(glyphs)
  if (typeof sprite === 'string') map.setSprite(sprite)
  for (const [id, source] of Object.entries(sources)) map.addSource(id, source)
  const [lowestDrawing] = map.getLayersOrder()
  for (const layer of layers) map.addLayer(layer, layer.type === 'symbol' ? undefined : lowestDrawing)
}
