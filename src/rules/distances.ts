import { store } from '#/core/store/store'
import { Strings } from '#/strings/Strings'

const KILOMETRE = 1000
const MILE = 1609.344

/** The company's unit of distance. */
export const companyUnit = () =>
  store.getState().session.company_config?.format_config.distance_unit === 1
    ? { metres: KILOMETRE, name: Strings.km }
    : { metres: MILE, name: Strings.mile }

/** Converts a distance from metres to the company's unit, and writes it. */
export function formatDistance(metres: number | string | null | undefined): string {
  if (metres === undefined || metres === null) return ''
  const unit = companyUnit()
  return `${(Number(metres) / unit.metres).toFixed(2)} ${unit.name}`
}

/** Writes a distance that is already in the company's unit. */
export const formatOnlyDistance = (distance: number | string | null | undefined): string =>
  distance ? `${distance} ${companyUnit().name}` : ''
