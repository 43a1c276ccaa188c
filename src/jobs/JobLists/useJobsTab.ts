import { useEffect, useState } from 'react'

/** Behind the jobs that are open to the driver. */
export const OWN_JOBS = 1

/** The tab in front of a service's home. A job of the driver's own may call him to it before or after the home has opened. */
export function useJobsTab(isCalled: boolean): [page: number, setPage: (page: number) => void] {
  const [page, setPage] = useState(isCalled ? OWN_JOBS : 0)
  useEffect(() => {
    if (isCalled) setPage(OWN_JOBS)
  }, [isCalled])
  return [page, setPage]
}
