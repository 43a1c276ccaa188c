import { pointAt } from '../town/town.ts'
import { townMap } from '../town/townMap.ts'

const toPoint = ([longitude, latitude]: readonly [number, number]) => {
  const [east, north] = pointAt({ latitude, longitude })
  return `${Math.round(east)} ${Math.round(-north)}`
}

const lines = (parts: (readonly [number, number])[][]) =>
  parts.map(part => `M${part.map(toPoint).join('L')}`).join('')

/** The desk needs no houses to find a car. */
const shapes = townMap.features.map(({ properties, geometry }) =>
  geometry.type === 'Point' || properties.feature === 'building'
    ? ''
    : `<path class="${properties.feature?.replaceAll('.', '-')}" d="${lines(geometry.coordinates)}"/>`,
)

export const mapStyles = `
  svg { display: block; max-width: 100%; height: 400px; margin-bottom: 20px; border-radius: 6px; background: #e9e7e0 }
  path { fill: none; stroke: #fff; stroke-width: 16 }
  path.poi-park { fill: #c8e6c0; stroke: none }
  path.water { fill: #a9d3ec; fill-rule: evenodd; stroke: none }
  path.landscape-runway { fill: #d3d6dc; stroke: none }
  path.road-highway { stroke: #fbdf9d; stroke-width: 26 }
  #cars g { transition: transform 1s linear }
  #cars circle { fill: #c3141c; stroke: #fff; stroke-width: 20 }
  #cars text { font: 600 120px system-ui, sans-serif; paint-order: stroke; stroke: #fff; stroke-width: 30 }`

/** The town from above, in metres from its middle. The page's script puts the cars on it. */
export const deskMap = `
  <svg viewBox="-3800 -2800 7600 5600" aria-label="Town">${shapes.join('')}<g id="cars"></g></svg>`
