/*
 * Decides whether zones are needed, fetches them and keeps them in the session together with their
 * time stamp. That stamp goes out with the next request and is compared with the one in the reply,
 * so unchanged zones are not stored again.
 */
import type { Coordinates } from '#/base/geo'
import type { CompanyConfig } from '#/config/company/CompanyConfig'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { setSessionField, store } from '#/core/store/store'
import { DashboardApi, type ListedPoint } from '#/net/clients/DashboardApi'
import type { Load } from '#/ui/screen/useLoaded'

/** The corners of an area. A missing coordinate becomes 0, which the map takes for unknown. */
export const toCorners = (points: readonly ListedPoint[] = []): Coordinates[] =>
  points.map(({ latitude, longitude }) => ({
    latitude: Number(latitude) || 0,
    longitude: Number(longitude) || 0,
  }))

/**
 * Zone pricing alone is enough; street pickup counts only if the edition also enables a
 * destination for it. Without settings the answer is false.
 */
export function hasZones(config: CompanyConfig | undefined): boolean {
  const isForStreetPickup =
    config?.trip_config.street_pickup_enabled === 'Y' && EditionConfig.enableDestinationOnStreetPickup
  return config?.module_config.zone_pricing_enabled === 'Y' || isForStreetPickup
}

/** Loads the pricing zones, if they have changed since the last time. */
export const getZones: Load<void> = (onSuccess, onError) => {
  // 0 tells that no zones are kept yet.
  const last_updated_at = store.getState().session.zone_models?.last_updated_at || 0
  DashboardApi.getZoneData(
    { last_updated_at },
    reply => {
      onSuccess()
      // Compared as text, so 1700 and '1700' count as the same stamp. A reply without a stamp
      // leaves the kept zones as they are.
      if (!reply?.last_updated_at || String(reply.last_updated_at) === String(last_updated_at)) return
      // Corners become numbers before they are stored, so readers of the session need not convert
      // them.
      const zone = (reply.zone ?? []).map(area => ({ ...area, geofence_area: toCorners(area.geofence_area) }))
      store.dispatch(setSessionField('zone_models', { last_updated_at: reply.last_updated_at, zone }))
    },
    onError,
  )
}
