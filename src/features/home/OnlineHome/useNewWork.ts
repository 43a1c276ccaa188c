import { useFocusEffect, useNavigation } from '@react-navigation/native'
import { useCallback, useEffect, useEffectEvent, useRef, useState } from 'react'
import { useSelector } from 'react-redux'
import { followScreens } from '#/core/navigation/NavigationService'
import { isSameJob } from '#/core/store/jobNames'
import type { State } from '#/core/store/store'
import type { CurrentTrip } from '#/core/store/TripSlice'
import { chooseServicesInHand } from '#/live/channel/goOnlineForWork'
import { compareNotes } from '#/live/inHand/compareNotes'
import { isFromList, workInHand } from '#/live/inHand/heldJobs'
import { dueJobs, listedJobs } from '#/live/inHand/listedJobs'
import { isListOpen, openListOf } from '#/live/inHand/ownLists'

type Panel = {
  /** The service whose panel is shown. Absent if the driver is online without any. */
  shown: number | undefined
  /** Shows the driver's own jobs of a service. */
  show: (service: number) => void
  /** Whether the home has opened without being asked for a service. */
  isFree: boolean
}

/** Leads the driver from his home to work that he gets there, and to his other work when the last job of a service is gone. */
export function useNewWork({ shown, show, isFree }: Panel): void {
  const listed = useSelector(({ trip }: State) => trip.listedJobs)
  const known = useRef(listed)
  /**
   * True until the server has named the driver's jobs for the first time. The phone may have been closed when he got
   * one, so until then each job counts as new.
   */
  const isOpening = useRef(isFree)
  const navigation = useNavigation()
  const followWork = useEffectEvent(() => {
    const before = known.current ?? []
    // Work from the server's lists opens by itself. A booking does not: the driver is reminded of it.
    const isToOpen = (job: CurrentTrip) => isFromList(job) || isOpening.current
    const work = dueJobs().find(job => isToOpen(job) && !before.some(each => isSameJob(each, job)))
    const isHere = navigation.isFocused()
    // The driver is on another screen. The work opens when he is back.
    if (work && !isHere && !isListOpen(work)) return
    known.current = listedJobs()
    if (work?.type && isHere) {
      chooseServicesInHand()
      show(work.type)
      openListOf(work)
      return
    }
    // If the driver has lost the last job of the service on screen, its list is empty. Then the service of his other
    // work is shown.
    const isOnScreen = ({ type }: CurrentTrip) => type === shown
    const [other] = workInHand()
    if (other?.type && before.some(isOnScreen) && !listedJobs().some(isOnScreen)) show(other.type)
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: it reads the list itself
  useEffect(() => followWork(), [listed])
  useEffect(() => followScreens(() => followWork()), [])

  const [isWorking] = useState(shown !== undefined)
  useFocusEffect(
    useCallback(() => {
      if (!isWorking) return
      queueMicrotask(async () => {
        await compareNotes()
        isOpening.current = false
      })
    }, [isWorking]),
  )
}
