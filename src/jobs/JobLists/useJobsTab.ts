import { useLayoutEffect, useState } from 'react'
import type { Service } from '#/config/codes/services'
import { routesOfJob } from '#/core/navigation/jobRoutes'
import { useEvents } from '#/jobs/useEvents'

/**
 * The tab in front of a service's lists. When the driver is led to his own jobs, their tab comes to the front, even if
 * the lists are open already.
 */
export function useJobsTab(
  service: Service,
  { isCalled = false, page: first = 0 } = {},
): [page: number, setPage: (page: number) => void] {
  const own = routesOfJob(service)?.ownTab ?? 0
  const [page, setPage] = useState(isCalled ? own : first)
  // On a busy phone other effects run later, and would undo what the next news has brought to the front.
  useLayoutEffect(() => {
    if (isCalled) setPage(own)
  }, [isCalled, own])
  useEvents(['own_jobs'], called => {
    if (called === service) setPage(own)
  })
  return [page, setPage]
}
