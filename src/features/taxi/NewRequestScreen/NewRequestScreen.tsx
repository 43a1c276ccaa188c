import { RideRequestView } from '#/jobs/Ride/RideRequestView'
import { Strings } from '#/strings/Strings'
import { type NewRequestProps, useNewRequest } from './useNewRequest'

/** The request for a taxi trip, which the driver accepts or refuses. */
export const NewRequestScreen = (props: NewRequestProps) => (
  <RideRequestView title={Strings.NewRequsetHeaderTitle} request={useNewRequest(props)} />
)
