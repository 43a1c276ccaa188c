import { useEffect, useState } from 'react'
import type { Id } from '#/base/ids'
import { DriverProfileApi } from '#/net/clients/DriverProfileApi'

/** The name of a vehicle type; empty until it is known. */
export function useVehicleType(id: Id | null | undefined): string {
  return useVehicleTypeNames([id])(id)
}

/** The names of the vehicle types of a list's jobs. Each is asked for once; one that failed, again with other jobs. */
export function useVehicleTypeNames(ids: readonly (Id | null | undefined)[]) {
  const [names, setNames] = useState<ReadonlyMap<string, string>>(new Map())
  const [asked] = useState(() => new Set<string>())
  const wanted = JSON.stringify(ids.filter(Boolean))

  useEffect(() => {
    for (const id of JSON.parse(wanted) as Id[]) {
      const key = String(id)
      if (asked.has(key)) continue
      asked.add(key)
      DriverProfileApi.getVehicleTypeDetail(
        id,
        reply => setNames(known => new Map(known).set(key, reply?.type ?? '')),
        () => asked.delete(key),
      )
    }
  }, [wanted, asked])

  return (id: Id | null | undefined) => names.get(String(id)) ?? ''
}
