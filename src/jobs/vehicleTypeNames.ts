import { useEffect, useState } from 'react'
import type { Id } from '#/base/ids'
import { DriverProfileApi } from '#/net/clients/DriverProfileApi'

/** Asks for a vehicle type's name. It must be the same function on each drawing. */
export type AskVehicleType = (id: Id, onName: (name: string) => void, onError: () => void) => void

const askPlatform: AskVehicleType = (id, onName, onError) =>
  DriverProfileApi.getVehicleTypeDetail(id, reply => onName(reply?.type ?? ''), onError)

/** The name of a vehicle type; empty until it is known. */
export function useVehicleType(id: Id | undefined, ask?: AskVehicleType): string {
  return useVehicleTypeNames([id], ask)(id)
}

/**
 * The names of a list's vehicle types. Each is asked for once; one that failed is asked for again when the jobs change.
 */
export function useVehicleTypeNames(ids: readonly (Id | undefined)[], ask = askPlatform) {
  const [names, setNames] = useState<ReadonlyMap<string, string>>(new Map())
  const [asked] = useState(() => new Set<string>())
  const wanted = JSON.stringify(ids.filter(Boolean))

  useEffect(() => {
    for (const id of JSON.parse(wanted) as Id[]) {
      const key = String(id)
      if (asked.has(key)) continue
      asked.add(key)
      ask(
        id,
        name => setNames(known => new Map(known).set(key, name)),
        () => asked.delete(key),
      )
    }
  }, [wanted, asked, ask])

  return (id: Id | undefined) => names.get(String(id)) ?? ''
}
