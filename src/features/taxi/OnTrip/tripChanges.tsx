/*
 * Lets the driver propose another vehicle type or more luggage to the passenger, each at a new
 * price. Both ways first ask the server for its list of types and then for the pricing, match the
 * two by id, and let the driver choose. The choice goes to proposal.propose together with a
 * function that sends the request; propose supplies the common fields and the answer callbacks to
 * it. What is charged is therefore settled before the passenger is asked.
 */
import { isSameId } from '#/base/ids'
import { PRICE_CALCULATION_TYPE_FIX, TRIP_TYPE_NORMAL } from '#/config/codes/Constants'
import type { FinalFare, Numeric, TripPricing } from '#/config/codes/TripPricing'
import { Images } from '#/config/look/Images'
import type { TripRecord } from '#/core/records/taxi'
import { store } from '#/core/store/store'
import { askOwnVehicleTypes, chooseVehicleType, type PricedVehicleType } from '#/jobs/Ride/chooseVehicleType'
import { giveUp, type Proposal, type ProposalKind } from '#/jobs/Ride/createProposal'
import { sumOf, toNumber } from '#/live/fare/fareParts'
import { DriverHomeApi } from '#/net/clients/DriverHomeApi'
import { tripApi } from '#/net/clients/tripApi'
import { Strings } from '#/strings/Strings'
import { BottomAlertDialog } from '#/ui/dialogs/BottomAlertDialog'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { showErrorToast } from '#/ui/dialogs/toasts'
import { getPricingApiParams } from './getPricingForOnTripMeter'
import { LuggaugeView } from './LuggaugeView'

export const luggageChange: ProposalKind = {
  flag: 'change_luggage_on_ride',
  mark: 'luggageChangedTripId',
  icon: Images.ic_Luggage,
  texts: {
    button: 'SelectExtraLuggage',
    waiting: 'luggageChangeRequestMsg',
    label: 'NewLuggageSize',
    agreed: 'LuggageSizeChanged',
    declined: 'luggageChangeRequestCancelledMsg',
  },
  agreed: 'luggage_change',
  declined: 'CancelLuggageChange',
}

/**
 * The calculation method can stand on the cab type itself or within its pricing.
 */
type CabType = TripPricing & { calculation_method?: Numeric }

/** Milliseconds. */
const LONG_TOAST = 7000

/**
 * Only the discount is taken off: 20 + 1 + 2 - 3 + 0.5 gives 20.5. Amounts may be texts, which a
 * bare plus would join instead of adding.
 */
const totalOf = ({ amount, booking_fee, tax_amount, discount, other_charges }: FinalFare = {}) =>
  toNumber(amount) +
  toNumber(booking_fee) +
  toNumber(tax_amount) -
  toNumber(discount) +
  sumOf(other_charges ?? [])

/** A fixed price is sent with all its parts. */
const fixedFare = (priceType: number, fare: FinalFare | undefined) =>
  priceType === PRICE_CALCULATION_TYPE_FIX && { final_fare: JSON.stringify(fare) }

function proposeVehicleType(
  trip: TripRecord,
  proposal: Proposal,
  type: PricedVehicleType & { cabType: CabType },
) {
  const { vehicle_type_id, title, totalFare, cabType } = type
  const room = cabType.max_luggage_capacity
  // No stated capacity means no limit, while a capacity of 0 is one. With room for 3, three pieces
  // pass and four are refused with a toast, before anything is proposed.
  if (room != null && toNumber(room) < toNumber(trip.trip_luggage))
    return showErrorToast(Strings.formatString(Strings.maxLuggageCapacityMsg, room), LONG_TOAST)

  // A method of 0 on the cab type falls through to the one in its pricing.
  const price_type = toNumber(cabType.calculation_method) || toNumber(cabType.pricing?.calculation_method)
  // For a price that is not fixed, fixedFare gives false, and spreading that adds no final_fare.
  proposal.propose({ vehicle_type_id }, title, totalFare, (fields, ...answers) =>
    tripApi.changeVehicleTypeOnceArrived(
      {
        ...fields,
        vehicle_type_id,
        vehicle_type_name: title,
        price_type,
        ...fixedFare(price_type, cabType.final_fare),
      },
      ...answers,
    ),
  )
}

/**
 * Offers the driver's other vehicle types, each with its price for the trip's way. A type for which the server has no
 * price is left out.
 */
export function onChangeVehicleTypeClicked(trip: TripRecord, proposal: Proposal): void {
  askOwnVehicleTypes(TRIP_TYPE_NORMAL, types =>
    DriverHomeApi.getPricing(
      getPricingApiParams(trip),
      pricing => {
        // flatMap filters and maps in one pass: an empty array drops a type without a price, and
        // an array of one keeps it with its cab type and total.
        const priced = types.flatMap(type => {
          const cabType = pricing?.cab_type_list?.find(({ id }) => isSameId(id, type.vehicle_type_id)) as
            | CabType
            | undefined
          return cabType ? [{ ...type, cabType, totalFare: totalOf(cabType.final_fare) }] : []
        })
        chooseVehicleType(trip, proposal, priced, type => proposeVehicleType(trip, proposal, type))
      },
      () => ProgressDialog.hide(),
    ),
  )
}

/**
 * vehicleType comes from the company's list and cabType from the pricing. Both describe the same
 * type, but their values, such as the capacity, may differ.
 */
function chooseLuggage(trip: TripRecord, proposal: Proposal, vehicleType: CabType, cabType: CabType): void {
  // The base is the trip's estimate, not the sum of the cab type's fare parts.
  const totalFare = toNumber(trip.est_trip_amount)

  function onConfirm(trip_luggage: number, extraCharge: number): void {
    BottomAlertDialog.hide()
    // The sheet is already closed here, so confirming without an extra charge ends quietly and
    // proposes nothing.
    if (!extraCharge) return
    // The raise is made on a copy, so the fare from the pricing keeps its amount. With 20 and an
    // extra of 1.5 the copy holds 21.5.
    const raised = { ...cabType.final_fare, amount: toNumber(cabType.final_fare?.amount) + extraCharge }
    proposal.propose({ trip_luggage }, trip_luggage, totalFare + extraCharge, (fields, ...answers) =>
      tripApi.changeLuggageOnceArrived(
        { ...fields, trip_luggage, ...fixedFare(toNumber(cabType.pricing?.calculation_method), raised) },
        ...answers,
      ),
    )
  }

  proposal.choose(
    <LuggaugeView
      {...{ totalFare, vehicleType, cabType, onConfirm }}
      minLuggage={toNumber(trip.trip_luggage)}
    />,
  )
}

/** Lets the driver add luggage that was not booked, at the price of the trip's vehicle type. */
export function onChangeLuggageOnceArrived(trip: TripRecord, proposal: Proposal): void {
  const isOfTrip = ({ id }: { id: TripRecord['id'] }) => isSameId(id, trip.vehicle_type_id)
  // Shown before the first of two calls in a row. An answer without the trip's type ends the flow,
  // so those branches must hide it again; failed calls go to giveUp.
  ProgressDialog.show()
  tripApi.getVehicleTypeApi(
    { _path: store.getState().session.company?.company_id, service_type_id: TRIP_TYPE_NORMAL },
    types => {
      const vehicleType = types?.vehicle_type_list?.find(isOfTrip)
      if (!vehicleType) return ProgressDialog.hide()
      DriverHomeApi.getPricing(
        getPricingApiParams(trip),
        pricing => {
          const cabType = pricing?.cab_type_list?.find(isOfTrip) as CabType | undefined
          if (cabType) chooseLuggage(trip, proposal, vehicleType, cabType)
          else ProgressDialog.hide()
        },
        giveUp,
      )
    },
    giveUp,
  )
}
