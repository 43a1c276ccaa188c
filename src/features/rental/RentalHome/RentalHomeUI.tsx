import { TRIP_TYPE_RENTAL } from '#/config/codes/Constants'
import { ServiceHome, type TodaySection, useTodaySection } from '#/jobs/JobLists/ServiceHome'
import { useJobsTab } from '#/jobs/JobLists/useJobsTab'
import { Strings } from '#/strings/Strings'
import { RentalMyJobs } from './RentalMyJobs'
import { RentalNewJobs } from './RentalNewJobs'

type Props = { today_section?: TodaySection; page?: number; onChangeTab?: (page: number) => void }

/** Today's figures for rentals, the open rentals, and those that the driver has taken for later. */
export const RentalHomeUI = ({ today_section, page, onChangeTab }: Props) => (
  <ServiceHome
    today_section={today_section}
    countLabel={Strings.TotalTripsTitle}
    page={page}
    onChangeTab={onChangeTab}
    tabs={[
      { name: Strings.NewJobs, component: <RentalNewJobs /> },
      { name: Strings.MyJobs, component: <RentalMyJobs /> },
    ]}
  />
)

/** The panel for rentals in the online home. `isOpen` brings the tab of the driver's own jobs to the front. */
export function RentalHomePanel({ isOpen }: { isOpen: boolean }) {
  const [page, setPage] = useJobsTab(TRIP_TYPE_RENTAL, { isCalled: isOpen })
  const today = useTodaySection(TRIP_TYPE_RENTAL)
  return <RentalHomeUI today_section={today} page={page} onChangeTab={setPage} />
}
