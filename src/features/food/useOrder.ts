import { useFocusEffect } from '@react-navigation/native'
import { useCallback, useEffect, useEffectEvent, useRef, useState } from 'react'
import { useSelector } from 'react-redux'
import type { Id } from '#/base/ids'
import { TRIP_TYPE_FOOD_DELIVERY } from '#/config/codes/Constants'
import type { Numeric } from '#/config/codes/TripPricing'
import type { FoodOrder } from '#/core/records/food'
import type { Tip } from '#/core/records/job'
import { useTip } from '#/jobs/TripEnd/useTip'
import { goOnWith } from '#/live/inHand/heldJobs'
import { FoodDeliveryApi } from '#/net/clients/FoodDeliveryApi'
import { type Load, useLoaded } from '#/ui/screen/useLoaded'
import { useTurns } from '#/ui/turns'
import { changeOrder, type Reader, readOrder, statusOf, storedOrder } from './orderInHand'

/**
 * The order that a screen shows, as it is in the store. Once the order has left the store, this gives the last record. If
 * the driver has only looked at another job, he goes on with this one as soon as its screen is in front again.
 */
export function useStoredOrder<Item extends FoodOrder | undefined>(id: Id, item: Item): FoodOrder | Item {
  const stored = useSelector(() => storedOrder(id))
  const [last, setLast] = useState<FoodOrder | Item>(item)
  if (stored && stored !== last) setLast(stored)
  const goOn = useEffectEvent(() => {
    if (last && statusOf(last)) goOnWith(TRIP_TYPE_FOOD_DELIVERY, last, statusOf(last))
  })
  useFocusEffect(useCallback(() => goOn(), []))
  return stored ?? last
}

/** The same, with the order's items. */
export function useOrder(item: FoodOrder): FoodOrder {
  const { id } = item
  const order = useStoredOrder(id, item)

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
  return order
}

/**
 * The cash that the customer of this order owes. Without an id the server is not asked. The amount is kept in the
 * order, because there may be no network at the customer's door.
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

/**
 * The customer's tip for this order. It is kept in the order like the cash: at the door the courier may collect before the
 * answer comes, and the customer would keep the tip.
 */
export function useGivenTip(order: FoodOrder | undefined): Tip | undefined {
  const id = order?.id
  const givenTip = useTip(id)
  useEffect(() => {
    if (id !== undefined && givenTip) changeOrder(id, { givenTip })
  }, [id, givenTip])
  return givenTip ?? order?.givenTip
}

/** Loads an order. If no answer comes, it is loaded again as long as its screen is open. */
export function useOrderReader(screenKey: string) {
  const turns = useTurns()
  const latest = useRef(0)

  /**
   * Called when the driver takes a step. Answers to earlier questions are ignored then, because they show the order
   * before that step.
   */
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
