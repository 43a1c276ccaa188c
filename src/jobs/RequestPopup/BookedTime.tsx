import { useCallback } from 'react'
import { Text } from 'react-native'
import { Colors } from '#/config/look/Colors'
import type { JobName } from '#/core/store/jobNames'
import { askStanding } from '#/live/inHand/standing'
import { formatDate, timeOf } from '#/rules/dates'
import { Strings } from '#/strings/Strings'
import { type Load, useLoaded } from '#/ui/screen/useLoaded'
import { textStyle } from '#/ui/textStyle'

/** `isDue` is set for the job of a reminder, which is not for later any more. */
export type Booking = JobName & { isDue?: boolean }

/** The time for which a job is booked. The request does not name it, so it is read from the job's own record. */
export function BookedTime({ job: { id, type, isDue } }: { job: Booking }) {
  const load = useCallback<Load<number>>(
    async (onTime, onError) => {
      const { record = {} } = (await askStanding({ id, type })) ?? {}
      const time = timeOf(record.trip_request_time ?? record.request_time)
      if (time > 0) onTime(time)
      else onError()
    },
    [id, type],
  )
  const { data } = useLoaded(load)
  const words = [!isDue && Strings.for_later, data && formatDate(data)]
  return <Text style={style}>{words.filter(Boolean).join(': ')}</Text>
}

const style = {
  ...textStyle('semibold', 18, Colors.PrimaryColor700),
  textAlign: 'center',
  marginTop: 4,
} as const
