import type { Entry } from './books'
import { hasList, isLoad } from './plan'

/**
 * Whether the driver has begun this job and not ended it. A ride, rental or parcel is begun as soon as it is his, an order
 * or a load once he has arrived where he fetches it.
 */
const isBegun = ({ job, moment, isOver }: Entry) =>
  !isOver && (moment === 'arrived' || moment === 'aboard' || (moment === 'accepted' && !hasList(job)))

/**
 * The job that has to fill the driver's screen now that `added` is his, too. Before that it was `before`.
 *
 * What he has begun keeps his screen, because he stands before that customer. Only loads make way, and only for a job
 * without a list. An order or a load always waits in its list, also while he is only on his way to fetch another one.
 */
export const inFrontWith = (added: Entry, before: Entry, all: Entry[]): Entry =>
  !hasList(added.job) && all.every(entry => entry === added || !isBegun(entry) || isLoad(entry.job))
    ? added
    : before
