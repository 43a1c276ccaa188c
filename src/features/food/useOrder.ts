import { useCallback, useRef, useState } from 'react'
import { useSelector } from 'react-redux'
import type { Id } from '#/base/ids'
import type { Numeric } from '#/config/codes/TripPricing'
import type { FoodOrder } from '#/core/records/food'
import { FoodDeliveryApi } from '#/net/clients/FoodDeliveryApi'
import { type Load, useLoaded } from '#/ui/screen/useLoaded'
import { useTurns } from '#/ui/turns'
import { changeOrder, type Reader, readOrder, storedOrder } from './orderInHand'

/** The order of a stop with its items: as the store has it, and once it has left the store, as it was last. */
export function useOrder(item: FoodOrder): FoodOrder {
  const { id } = item
  const stored = useSelector(() => storedOrder(id))
  const [last, setLast] = useState(item)
  if (stored && stored !== last) setLast(stored)

  const loadItems = useCallback<Load<void>>(
    (onSuccess, onError) =>
      FoodDeliveryApi.getOrderItemDetails(
        id,
        ({ order_items }) => onSuccess(changeOrder(id, { order_items })),
        onError,
      ),
    [id],
  )
  useLoaded(loadItems)
  return stored ?? last
}

/**
 * What the customer of the order with this id owes in cash; nobody is asked without one. The order keeps it, for at his
 * door there may be no network.
 */
export function useCash(id: Id | undefined) {
  const load = useCallback<Load<Numeric>>(
    (onAmount, onError) =>
      FoodDeliveryApi.orderCollectCash(
        id ?? '',
        reply => {
          const est_fare = reply?.cash_amount
          if (est_fare == null) return onError()
          changeOrder(id ?? '', { est_fare })
          onAmount(est_fare)
        },
        onError,
      ),
    [id],
  )
  return useLoaded(id === undefined ? undefined : load)
}

/** Asks how an order stands. Without an answer it asks again, for as long as its screen is open. */
export function useOrderReader(screenKey: string) {
  const turns = useTurns()
  const latest = useRef(0)

  /** The driver takes a step: what was asked before it tells of the past. */
  function stopReading(): void {
    latest.current++
    turns.next(() => {})
  }

  function read(order: FoodOrder, reader: Omit<Reader, 'screenKey' | 'onFailure'>): void {
    const question = ++latest.current
    const { hasFailed } = turns.next(() => read(order, reader))
    readOrder(order, {
      ...reader,
      screenKey,
      isWanted: () => question === latest.current && reader.isWanted(),
      onFailure: hasFailed,
    })
  }

  return { read, stopReading }
}
