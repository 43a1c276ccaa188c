import type { ReactElement } from 'react'
import { StyleSheet } from 'react-native'
import type { Service } from '#/config/codes/services'
import { SizeScale } from '#/config/look/SizeScale'
import type { EventBusKey } from '#/core/EventBusKeys'
import { useEvents } from '#/jobs/useEvents'
import { PagedList } from '#/ui/lists/PagedList'
import type { PagedRows } from '#/ui/lists/usePagedList'
import { useOnReturn } from '#/ui/screen/useOnReturn'
import { useOnTab, useOwnJobsInSight } from './ServiceTabs'

type Props<Job> = {
  list: PagedRows<Job>
  /** The text of an empty list. */
  empty: string
  /** The keys of the event bus that reload the list, in addition to `catch_up`. */
  reloadOn?: readonly EventBusKey[]
  /** The service, if these are the driver's own jobs and not open ones. */
  ownJobsOf?: Service
  children: (job: Job) => ReactElement
}

/** A list of jobs, each on a card. */
export function JobList<Job>({ list, empty, reloadOn = [], ownJobsOf, children }: Props<Job>) {
  useEvents(['catch_up', ...reloadOn], () => list.reload())
  // No event tells what the driver has accepted or changed on another screen.
  useOnReturn(list.reload)
  useOnTab(list.reload)
  useOwnJobsInSight(ownJobsOf)
  return (
    <PagedList
      list={list}
      empty={{ message: empty }}
      renderItem={({ item }) => children(item)}
      contentContainerStyle={styles.cards}
    />
  )
}

const styles = StyleSheet.create({ cards: { gap: SizeScale.size12, padding: SizeScale.size16 } })
