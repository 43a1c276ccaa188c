import { store } from '#/app/core/store/store'
import type { Coordinates } from '#/base/geo'
import { isInPolygon } from '#/base/geo'

/** Whether the driver's company works at least one of these services at that place. */
export function isServedAt(place: Coordinates, services: readonly number[]): boolean {
  const { company, opearation_region } = store.getState().session
  const isOneOfThem = (service: string) => services.includes(Number(service))
  return !!opearation_region?.geofences?.some(
    ({ company: owner, service_type_ids, geoData }) =>
      owner.company_uuid === company?.company_uuid &&
      // A region that names no services is one for all.
      (!service_type_ids || service_type_ids.split(',').some(isOneOfThem)) &&
      isInPolygon(place, geoData),
  )
}
