import { TRIP_TYPE_RENTAL } from '#/config/codes/Constants'
import { ServiceHome, type TodaySection, useTodaySection } from '#/jobs/JobLists/ServiceHome'
import { Strings } from '#/strings/Strings'
import { RentalMyJobs } from './RentalMyJobs'
import { RentalNewJobs } from './RentalNewJobs'

/** Today's rentals in figures, the open ones, and those that the driver has taken for later. */
export const RentalHomeUI = ({ today_section }: { today_section?: TodaySection }) => (
  <ServiceHome
    today_section={today_section}
    countLabel={Strings.TotalTripsTitle}
    tabs={[
      { name: Strings.NewJobs, component: <RentalNewJobs /> },
      { name: Strings.MyJobs, component: <RentalMyJobs /> },
    ]}
  />
)

export const RentalHomePanel = () => <RentalHomeUI today_section={useTodaySection(TRIP_TYPE_RENTAL)} />
