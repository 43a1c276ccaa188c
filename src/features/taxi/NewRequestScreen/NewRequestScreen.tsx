import { RideRequestView } from '#/jobs/Ride/RideRequestView'
import { Strings } from '#/strings/Strings'
import { type NewRequestProps, useNewRequest } from './useNewRequest'

/** A taxi trip that waits for the driver's yes or no. */
export const NewRequestScreen = (props: NewRequestProps) => (
  <RideRequestView title={Strings.NewRequsetHeaderTitle} request={useNewRequest(props)} />
)
