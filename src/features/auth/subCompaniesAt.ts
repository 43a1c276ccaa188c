import { type Coordinates, isInPolygon } from '#/base/geo'
import type { OperationRegions } from '#/core/store/SessionRecord'

type Company = OperationRegions['geofences'][number]['company']

const isSubCompany = ({ type }: Company) => ['1', '2'].includes(String(type))

/** The sub-companies whose regions contain the place, in the order of the regions. */
export const subCompaniesAt = (place: Coordinates, regions: OperationRegions | undefined): Company[] =>
  (regions?.geofences ?? [])
    .filter(({ company, geoData }) => isSubCompany(company) && isInPolygon(place, geoData))
    .map(({ company }) => company)
