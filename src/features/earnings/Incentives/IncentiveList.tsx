/*
 * Shows running programs and reached targets in two tabs. Both go through `Cards`, which turns a
 * service into a page source, reads it with `usePagedList` and draws each row with the given card.
 * The tabs differ only in their source, their card and their text for an empty list. A running
 * program opens its details when pressed, while a reached target has no such action.
 */
import { type ReactElement, useMemo } from 'react'
import { readJson } from '#/base/readJson'
import type { Numeric } from '#/config/codes/TripPricing'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { AchievedIncentive, OngoingIncentive } from '#/core/records/promotions'
import { driverId } from '#/features/account/signedIn'
import { type ServiceProps, ServiceScreen, serviceTab } from '#/features/earnings/ServiceScreen'
import { JobCard } from '#/jobs/JobLists/JobCard'
import { JobList } from '#/jobs/JobLists/JobList'
import { IncentiveApi } from '#/net/clients/IncentiveApi'
import { formatDate } from '#/rules/dates'
import { Strings } from '#/strings/Strings'
import { type PageSource, usePagedList } from '#/ui/lists/usePagedList'
import { WarpperComponent } from '#/ui/screen/WarpperComponent'
import { Bonus, DriverFigures, Note, ProgramTexts, Titled } from './incentiveParts'

// The server sends both lists whole, so the first page is also the last.

const ongoingOf = (service: number): PageSource<OngoingIncentive> => ({
  ask: (_, onSuccess, onError) =>
    IncentiveApi.getActiveIncentive(
      driverId(),
      service,
      list => {
        // A reply that is not an array counts as an empty list. Rows without a program are dropped
        // here, because the card and the details screen are built from it.
        const rows = Array.isArray(list) ? list.filter(({ incentive_program }) => incentive_program) : []
        onSuccess({ rows, isLast: true })
      },
      onError,
    ),
})

const achievedOf = (service: number): PageSource<AchievedIncentive> => ({
  // Unlike the running programs, a reply without a list is reported as an error here, so it is not
  // mistaken for having no achievements.
  ask: (_, onSuccess, onError) =>
    IncentiveApi.getAchievedIncentive(
      driverId(),
      service,
      reply => (reply?.list ? onSuccess({ rows: reply.list, isLast: true }) : onError()),
      onError,
    ),
})

type Targets = { [Figure in 'rejection_ratio' | 'cancellation_ratio' | 'total_completed']?: Numeric }

/**
 * The figures arrive as JSON text inside the record. Whatever is thrown while reading them, even
 * by taking fields from `null`, ends in the catch, so one bad record costs only its figures: the
 * card then shows zeros.
 */
function figuresOf({ target_json }: AchievedIncentive) {
  try {
    const { rejection_ratio, cancellation_ratio, total_completed } = readJson<Targets>(String(target_json))
    return { rejection: rejection_ratio, cancellation: cancellation_ratio, completed: total_completed }
  } catch {
    return {}
  }
}

/**
 * `push` puts a new details screen on the stack even if one is already there.
 */
const ongoingCard = ({ incentive_program: incentiveProgram }: OngoingIncentive) => (
  <JobCard onPress={() => NavigationService.push('IncentiveDetailsScreen', { incentiveProgram })}>
    <ProgramTexts program={incentiveProgram} />
  </JobCard>
)

const achievedCard = (achieved: AchievedIncentive) => (
  <JobCard>
    <Titled title={achieved.incentive_info?.incentive_title}>
      <Note text={`${Strings.achieved_on} : ${formatDate(achieved.date, 'DD MMM YYYY hh:mm A', false)}`} />
      <Bonus title={achieved.target_title} amount={achieved.incentive_amount} />
    </Titled>
    <DriverFigures {...figuresOf(achieved)} />
  </JobCard>
)

/**
 * `Row` ties the source to the card, so a card for one kind of record cannot be given rows of the
 * other.
 */
type CardsProps<Row> = ServiceProps & {
  sourceOf: (service: number) => PageSource<Row>
  cardOf: (row: Row) => ReactElement
  empty: string
}

function Cards<Row>({ serviceTypeId, sourceOf, cardOf, empty }: CardsProps<Row>) {
  // `sourceOf` has to be the same function at each render, as `ongoingOf` and `achievedOf` are. A
  // function written inline in the tab would make a new source every time.
  const list = usePagedList(useMemo(() => sourceOf(serviceTypeId), [sourceOf, serviceTypeId]))
  return (
    <JobList list={list} empty={empty}>
      {cardOf}
    </JobList>
  )
}

const Ongoing = serviceTab(props => (
  <Cards {...props} sourceOf={ongoingOf} cardOf={ongoingCard} empty={Strings.no_active_incentives} />
))
const Achieved = serviceTab(props => (
  <Cards {...props} sourceOf={achievedOf} cardOf={achievedCard} empty={Strings.no_achieved_incentives} />
))

/** The programs that run now, and the targets that the driver has reached. */
export const IncentiveList = WarpperComponent(() => (
  <ServiceScreen
    title={Strings.incentives}
    tabs={[
      { name: Strings.onGoing, component: Ongoing },
      { name: Strings.achieved, component: Achieved },
    ]}
  />
))
