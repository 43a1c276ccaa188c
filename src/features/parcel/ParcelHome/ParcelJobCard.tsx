/*
 * Draws one parcel job for both lists of the parcel home. The callbacks decide its role: with
 * `onOpen` the card can be pressed, and with `onAccept` it may carry an accept button. Apart from
 * whether the package size is unfolded, the card holds no state of its own and takes its content
 * from the record.
 */
import { useState } from 'react'
import { PAYMENT_MODE, STATUS_PROCESSING, TRIP_TYPE_PARCEL_DELIVERY } from '#/config/codes/Constants'
import type { ParcelRecord } from '#/core/records/parcel'
import { hasSize, PackageSize, SizeButton } from '#/features/parcel/ParcelPieces'
import { DeliveryAddresses, DeliveryFigures } from '#/jobs/Delivery/DeliveryCard'
import { placesOf } from '#/jobs/Delivery/deliveryJob'
import { Badges, JobCard, JobPlaces, Tile, Tiles } from '#/jobs/JobLists/JobCard'
import { useAcceptButtons } from '#/jobs/JobLists/takeOpenJob'
import { formatDate } from '#/rules/dates'
import { jobNumber } from '#/rules/tripTexts'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'

type Props = { item: ParcelRecord; vehicleType: string; onAccept?: () => void; onOpen?: () => void }

/** A listed parcel job: an open one to accept, or one of the driver's own to open. */
export function ParcelJobCard({ item, vehicleType, onAccept, onOpen }: Props) {
  // Kept per card, so unfolding one package leaves the others as they are.
  const [showsSize, setShowsSize] = useState(false)
  const { parcel_status, package_details: details } = item
  const number = jobNumber(item.parcel_number)
  // Called even when no button will be drawn, because React needs the same hooks on each render.
  const acceptButton = useAcceptButtons(TRIP_TYPE_PARCEL_DELIVERY)
  // A price of "12.50" gives the badge; zero or a missing price does not, since NaN > 0 is false.
  const needsBox = Number(item.parcel_fare_json?.box_price) > 0
  // `hasSize` is tested again beside `showsSize`, so an unfolded card whose record loses its sizes
  // draws no empty block. The accept button needs both the callback and the processing status, so
  // a job that has moved on cannot be accepted from here. Its title and `onPress` come after the
  // spread and win over equal props from the hook.
  return (
    <JobCard label={number} onPress={onOpen}>
      <Badges badges={[number, vehicleType, needsBox && Strings.boxRequired]} status={parcel_status} />
      <JobPlaces pickup={placesOf(item).pickup}>
        <DeliveryAddresses job={item} />
      </JobPlaces>
      <DeliveryFigures job={item}>
        {hasSize(details) && <SizeButton isOpen={showsSize} onPress={() => setShowsSize(!showsSize)} />}
      </DeliveryFigures>
      {showsSize && hasSize(details) && <PackageSize details={details} />}
      <Tiles>
        <Tile value={formatDate(item.request_time, '', false)} label={Strings.request_time} />
        <Tile value={PAYMENT_MODE(Number(item.payment_mode))} label={Strings.payment_mode} />
      </Tiles>
      {onAccept && Number(parcel_status) === STATUS_PROCESSING && (
        <Button bordered {...acceptButton(item.id)} title={Strings.btnAcceptRequest} onPress={onAccept} />
      )}
    </JobCard>
  )
}
