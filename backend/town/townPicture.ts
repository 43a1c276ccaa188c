/*
 * Turns the map's features into SVG paths, with the ground colour and styles to go with them.
 * Shapes keep the order of the map, so later ones cover earlier ones.
 */
import { pointAt } from './town.ts'
import { townMap } from './townMap.ts'

const toPoint = ([longitude, latitude]: readonly [number, number]) => {
  const [east, north] = pointAt({ latitude, longitude })
  // North is negated because y grows downwards in SVG.
  return `${Math.round(east)} ${Math.round(-north)}`
}

const lines = (parts: (readonly [number, number])[][]) =>
  parts.map(part => `M${part.map(toPoint).join('L')}`).join('')

/** The town seen from above as SVG shapes, without its houses. Measured in metres from the middle. */
export const townShapes = townMap.features
  .map(({ properties, geometry }) =>
    geometry.type === 'Point' || properties.feature === 'building'
      ? ''
      : `<path class="${properties.feature?.replaceAll('.', '-')}" d="${lines(geometry.coordinates)}"/>`,
  )
  .join('')

export const townGround = '#e9e7e0'

/**
 * The evenodd rule leaves the land unfilled inside the sea's outer square. Classes have hyphens
 * for the features' dots, since a dot in a selector starts another class.
 */
export const townStyles = `
  path { fill: none; stroke: #fff; stroke-width: 16 }
  path.poi-park { fill: #c8e6c0; stroke: none }
  path.water { fill: #a9d3ec; fill-rule: evenodd; stroke: none }
  path.landscape-runway { fill: #d3d6dc; stroke: none }
  path.road-highway { stroke: #fbdf9d; stroke-width: 26 }`
