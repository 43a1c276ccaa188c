/*
 * Names the map layers on offer and gives each its colours, both keyed by the same type numbers. A
 * list from the edition replaces the three defaults as a whole; it is not merged with them.
 */
import type { MapLayerOption } from '#/config/edition/defaultEdition'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { Colors } from '#/config/look/Colors'
import { Strings } from '#/strings/Strings'

/**
 * These numbers also stand in the list of active layers, so a new layer needs a number of its own
 * and an entry in layerColors.
 */
const QUEUES = 1
const ZONES = 2
const SURGE = 3

/** The layers that the driver can switch on over the map. */
export const getMapLayers = (): readonly Pick<MapLayerOption, 'type' | 'title'>[] =>
  EditionConfig.mapLayerOptions.length > 0
    ? EditionConfig.mapLayerOptions
    : [
        { type: QUEUES, title: Strings.ShowQueue },
        { type: ZONES, title: Strings.ShowZones },
        { type: SURGE, title: Strings.ShowSurge },
      ]

/** How the areas of each layer are drawn. */
export const layerColors: Readonly<Record<MapLayerOption['type'], { stroke: string; fill: string }>> = {
  [QUEUES]: { stroke: Colors.PrimaryColor500, fill: Colors.PrimaryColor500With10 },
  [ZONES]: { stroke: Colors.zonesLayerColor, fill: `${Colors.zonesLayerColor}25` },
  [SURGE]: { stroke: Colors.surgeLayerColor, fill: `${Colors.surgeLayerColor}25` },
}
