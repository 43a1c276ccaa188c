import { useState } from 'react'
import type { Id } from '#/base/ids'
import { NavigationService } from '#/core/navigation/NavigationService'
import { store } from '#/core/store/store'
import type { Opinion } from '#/core/store/TripSlice'
import { noteOpinion } from '#/live/inHand/showJobEnd'
import type { Rating } from '#/net/clients/jobRows'

type Job = {
  driver_id?: Id
  /** Missing for a customer without an account, who cannot be rated. */
  customerId?: Id
  send: (rating: Rating, onAnswer: () => void) => void
  /** Opens what follows, whether the driver has rated his customer or not. */
  goForward: () => void
}

/** The driver's rating and review of his customer, kept in case the end screen closes and comes back. */
export function useOpinion() {
  const [opinion, setOpinion] = useState<Opinion>(
    () => store.getState().trip.jobEnd?.opinion ?? { rating: 0, review: '' },
  )
  const change = (changed: Partial<Opinion>) => {
    setOpinion({ ...opinion, ...changed })
    noteOpinion({ ...opinion, ...changed })
  }
  return {
    ...opinion,
    setRating: (rating: number) => change({ rating }),
    setReview: (review: string) => change({ review }),
  }
}

export function useRating({ driver_id, customerId, send, goForward }: Job) {
  const opinion = useOpinion()
  const { rating, review } = opinion

  function giveRating(): void {
    if (!customerId || !rating) {
      goForward()
      return
    }
    const here = NavigationService.getScreen()?.key
    send({ from_user_id: driver_id ?? '', to_user_id: customerId, rate: rating, review }, () => {
      // An accepted request may have closed this screen meanwhile, and opened another job.
      if (NavigationService.getScreen()?.key === here) goForward()
    })
  }

  return { ...opinion, giveRating }
}
