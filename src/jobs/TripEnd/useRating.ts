import { useState } from 'react'
import type { Id } from '#/base/ids'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { Rating } from '#/net/clients/jobRows'

type Job = {
  driver_id?: Id
  /** Nobody can be rated without an account. */
  customerId?: Id
  send: (rating: Rating, onAnswer: () => void) => void
  /** Leads the driver on, rated or not. */
  goForward: () => void
}

/** What the driver thinks of his customer. */
export function useRating({ driver_id, customerId, send, goForward }: Job) {
  const [rating, setRating] = useState(0)
  const [review, setReview] = useState('')

  function giveRating(): void {
    if (!customerId || !rating) {
      goForward()
      return
    }
    const here = NavigationService.getScreen()?.key
    send({ from_user_id: driver_id ?? '', to_user_id: customerId, rate: rating, review }, () => {
      // A request that came meanwhile may have closed this screen, and led to another job.
      if (NavigationService.getScreen()?.key === here) goForward()
    })
  }

  return { rating, setRating, review, setReview, giveRating }
}
