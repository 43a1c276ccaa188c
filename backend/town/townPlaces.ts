/*
 * Places the town's stations, sights and shops on the street grid and flattens them into one list
 * with latitude and longitude. The map draws this list, and the search and addresses read it.
 */
import { coastAt, corner, terminal } from './streets.ts'
import { type Place, type Point, placeAt } from './town.ts'

export type NamedPlace = Place & {
  /**
   * Must be unique: findPlace returns the first place with exactly this name.
   */
  name: string
  /** The name of this kind of place in the map's style. */
  feature: 'transit.station' | 'poi.medical' | 'poi.attraction' | 'poi.business'
}

/**
 * Fractions keep a place beside its street: 0.14 of a column is about 24 metres. The ferry
 * terminal's share of 0.88 puts it some 100 metres outside the Ring Road, which runs at 0.84.
 */
const places: Record<NamedPlace['feature'], Record<string, Point>> = {
  'transit.station': {
    'Central Station': corner(-0.5, -2.86),
    'Lark Island Airport': [terminal[0] + 25, terminal[1] + 30],
    'Ferry Terminal': coastAt(270, 0.88),
  },
  'poi.medical': { 'General Hospital': corner(4.5, 2.14) },
  'poi.attraction': {
    'Town Hall': corner(-0.14, 0.16),
    'Island Museum': corner(-4.14, 3.5),
    'Harbour Stadium': corner(-5.5, -3.86),
    'Lighthouse Hotel': corner(1.86, -5.5),
    'Island College': corner(5.5, -0.86),
  },
  'poi.business': {
    'The Copper Pot': corner(0.5, 0.14),
    'Corner Bakery': corner(-1.14, -1.4),
    'Green Basket Grocery': corner(1.14, 1.5),
    'Noodle Garden': corner(3.14, -2.5),
    'Quayside Pharmacy': corner(1.86, 3.4),
  },
}

/** Where people go and where orders come from. */
export const townPlaces: NamedPlace[] = Object.entries(places).flatMap(([feature, named]) =>
  Object.entries(named).map(([name, point]) => ({
    name,
    feature: feature as NamedPlace['feature'],
    ...placeAt(point),
  })),
)
