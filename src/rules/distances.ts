import { store } from '#/core/store/store'
import { Strings } from '#/strings/Strings'

const KILOMETRE = 1000
const MILE = 1609.344

/** In which the company counts distances. */
export const companyUnit = () =>
  store.getState().session.company_config?.format_config.distance_unit === 1
    ? { metres: KILOMETRE, name: Strings.km }
    : { metres: MILE, name: Strings.mile }

/** A distance in metres, written in the company's unit. */
export function formatDistance(metres: number | string | null | undefined): string {
  if (metres === undefined || metres === null) return ''
  const unit = companyUnit()
  return `${(Number(metres) / unit.metres).toFixed(2)} ${unit.name}`
}

/** Puts the unit to a distance that is in the company's unit already. */
export const formatOnlyDistance = (distance: number | string | null | undefined): string =>
  distance ? `${distance} ${companyUnit().name}` : ''
