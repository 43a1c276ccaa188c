import { noRoad, type Road } from './createRoad'

/** What every on-trip screen shows in addition to what is in the store. */
export type JobState<Job> = Road & {
  /** The job as it was last loaded, or as the driver's last step has left it. */
  trip: Job
  /** The job has not been loaded yet. */
  loading: boolean
  /** A step or the end waits for the server's answer. */
  showProgress: boolean
  showMeterPopup: boolean
  isAddingToll: boolean
  /** The toll as the driver types it. */
  tolls: string
}

/** The part of a screen's state that the control reads and writes. A service may keep more in it. */
export type JobScreen<Job> = {
  read(): JobState<Job>
  write(change: Partial<JobState<Job>>): void
}

/** The placeholder is shown until the job is known. Its status is -1. */
export const firstJobState = <Job>(placeholder: Job): JobState<Job> => ({
  ...noRoad,
  trip: placeholder,
  loading: true,
  showProgress: false,
  showMeterPopup: false,
  isAddingToll: false,
  tolls: '0',
})
