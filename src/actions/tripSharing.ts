import { Share } from 'react-native'
import type { Id } from '#/base/ids'
import { EditionConfig } from '#/config/edition/EditionConfig'
import type { UserRecord } from '#/core/records/driver'
import type { SessionRecord } from '#/core/store/SessionRecord'
import { appConfig, ENV_LOCAL } from '#/net/request/Environment'
import { siteAddress } from '#/platform/siteAddress'
import { Strings } from '#/strings/Strings'

/**
 * A sentence with the address where others can follow the trip. `undefined` if the edition has switched that off, or if
 * the company has no such page.
 */
export function getLocateMeUrl(
  { company }: Pick<SessionRecord, 'company'>,
  tripId: Id,
  tripType: number,
): string | undefined {
  if (!EditionConfig.liveTraceUrlEnabled || !company?.company_domain) return undefined
  const site =
    appConfig.CURRENT_ENV === ENV_LOCAL ? siteAddress().origin : `https://${company.company_domain}`
  return Strings.formatString(Strings.you_can_locate_me_at, `${site}/tracing/${tripType}/${tripId}`)
}

type SharedTrip = {
  session: Pick<SessionRecord, 'company'>
  tripId: Id
  tripType: number
  /** The rider. */
  user?: UserRecord
}

/** Lets the driver tell others whom he drives, and where they can follow the trip. */
export function shareTrip({ session, tripId, tripType, user }: SharedTrip): void {
  const link = getLocateMeUrl(session, tripId, tripType)
  const name = user?.first_name ? `${user.first_name} ${user.last_name ?? ''}` : ''
  const sentence = Strings.formatString(Strings.share_ride_message, name)
  const title = Strings.share_your_trip
  Share.share(
    { title, message: link ? `${sentence}. ${link}` : sentence },
    { dialogTitle: title, subject: title },
  ).catch(error => console.log('Not shared', error))
}
