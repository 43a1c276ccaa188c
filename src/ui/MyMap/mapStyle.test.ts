import { expect, test } from 'vitest'
import { townStyle } from '../../../backend/town/townStyle'
import { defaultMapStyle, dressStyle } from './mapStyle'

const plain = townStyle as unknown as Parameters<typeof dressStyle>[0]

const layerIn = (style: typeof plain, id: string) => style.layers.find(layer => layer.id === id)

test('land and highways get calm colours; the names of shops and highways are hidden', () => {
  const style = dressStyle(plain, defaultMapStyle)
  expect(layerIn(style, 'landscape:geometry')?.paint).toEqual({ 'background-color': '#e1e1e1' })
  expect(layerIn(style, 'road.highway:geometry.fill')?.paint).toMatchObject({ 'line-color': '#b9b9b9' })
  const hidden = style.layers.filter(layer => layer.layout?.visibility === 'none').map(layer => layer.id)
  expect(hidden).toEqual([
    'road.highway:geometry.stroke',
    'road.highway:labels.text',
    'poi.business:labels.text',
  ])
  for (const id of ['road.local:geometry.fill', 'water:geometry.fill'])
    expect(layerIn(style, id)?.paint).toEqual(layerIn(plain, id)?.paint)
})
