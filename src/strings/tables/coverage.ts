/*
 * Works out, as unions of string literals, which keys a translation has to word. The key sets of
 * the English parts are combined with smaller named groups into `Usual`, and the language types
 * then add or remove keys from there or straight from the parts. A table passes its entries
 * through `covering<Keys>()(entries)`; the two calls let the caller name the keys while the
 * compiler still infers the entries. `inEnglish` lets a table meet its type with English text
 * copied at run time. `Exclude` accepts names that its first union lacks, so a misspelt exclusion
 * goes unnoticed, whereas a misspelt addition becomes a required key.
 */
import {
  type cargo,
  type common,
  EnglishStrings,
  type food,
  type parcel,
  type rental,
  type taxi,
} from '#/strings/EnglishStrings'

/** Which keys each translation words itself; all others stay English. The compiler holds a table to its type. */

type Common = keyof typeof common
/**
 * Enters `Usual` together with `Common`, so a new English taxi key is at once required of tables
 * built on `Usual`, unless it is also put in `Seldom`. Latvian is the exception, since it takes
 * the taxi keys out again.
 */
type Taxi = keyof typeof taxi
/**
 * Wanted whole by Amharic; Pashto, and through it Persian, takes it less the keys it excludes.
 */
type Rental = keyof typeof rental
/**
 * Not part of `Usual`: a language that words the food texts names this union itself.
 */
type Food = keyof typeof food
/**
 * Only Amharic starts from this full set. The others that word parcels use the handwritten
 * `PlainParcel`, which does not grow when English gains a parcel key.
 */
type Parcel = keyof typeof parcel
/**
 * Only Amharic draws on this set, so a new cargo key asks nothing of the other languages.
 */
type Cargo = keyof typeof cargo

/** The entries of the wallet's history. */
type TransactionTypes = Extract<Common, `transaction_type_${string}`>

/** Saved places, and tips. */
type PlacesAndTips =
  'AddaddressHeaderTitle' | 'Name' | 'Adressline1' | 'btnSave' | 'gotTip' | 'addedTipMsg' | 'after_ride'

/** Changes at the pickup, and what came with them: cards to delete, kinds of accounts. */
type PickupChanges =
  | 'ValidationMnimumWithdrawAmount'
  | 'vehicleTypeChangeRequestCancelledMsg'
  | 'otherExtraCharges'
  | 'validation_select_bank'
  | 'SelectExtraLuggage'
  | 'SelectExtraLuggageDescription'
  | 'luggageChangeRequestMsg'
  | 'NewLuggageSize'
  | 'LuggageSizeChanged'
  | 'gender'
  | 'luggageChangeRequestCancelledMsg'
  | 'apply'
  | 'gender_validation_message'
  | 'delete_card'
  | 'delete_card_confirm_msg'
  | 'credited_to_wallet'
  | 'PaymentReceived'
  | 'AccountType'
  | 'AccountTypeSavings'
  | 'AccountTypeChequings'
  | 'ValidationBankAccountType'
  | 'trip_assigned_to_another_driver_msg'
  | 'in'

/** What is left of a set destination, and units of time. */
type DestinationAndTime = 'remaining' | 'radius' | 'hours' | 'hour' | 'minutes' | 'minute' | 'second'

/** What came last, and hardly any language has. */
type Newest =
  | 'btnSwipe'
  | 'amountCashCollect'
  | 'amountWallet'
  | 'amountCardCollect'
  | 'totalTripAmount'
  | 'estTripPrice'
  | 'driverRatings'
  | 'tripCount'
  | 'checkpoints'
  | 'miniBalanceTransferToCredit'
  | 'paymentMessage'
  | 'withdraw_payment'
  | 'mockLocationAlertMessage'
  | 'mockLocationAlertTitle'
  | 'autoTimeAlertMessage'

/** A plan, a vehicle type or a vehicle that is missing. */
type NothingFound = 'you_have_not_subscribe_to_any_plans' | 'no_service_type_found' | 'no_vehicle_found'

/** Several vendors or orders at a time, and tips for food. */
type NewestFood =
  | 'select_vendor'
  | 'all_vendors'
  | 'NewMultiOrderHeaderTitle'
  | 'noContactDelivery'
  | 'CustomerInstructions'
  | 'gotTipFoodMsg'
  | 'collectTipConfirmMsg'

/** Who has cancelled a delivery. */
type CancelledDelivery = 'user_cancelled_delivery' | 'admin_cancelled_delivery'

/** The amount of a top-up. */
type TopUpAmounts = 'TopUpAmountToBeTransfer' | 'TopUpAmountPlaceHolder' | 'TopUpAmount'

/** Keys that many tables have, and no screen reads. */
type Unread = 'Executive' | 'as_meter_fare' | 'as_tolls_fare'

/** What most translations leave in English. */
type Seldom =
  | 'acceptRide'
  | 'Error_1005'
  | 'Pickedup'
  | 'Approaching'
  | 'Monthly'
  | 'Yearly'
  | PlacesAndTips
  | 'withdraw_confirmation_message'
  | PickupChanges
  | 'CashPending_Status'
  | 'Withdraw_Status'
  | 'Male'
  | 'Female'
  | 'setDestination'
  | 'PromoCodeApplied'
  | 'Filter'
  | 'Last7Days'
  | 'Last30Days'
  | 'CustomRange'
  | 'SelectcustomRange'
  | 'StartDate'
  | 'EndDate'
  | 'start_date_validation_msg'
  | 'editPhoneNumberHeader'
  | 'NewMobileNumber'
  | 'CurrentPassword'
  | 'btnUpdateNumber'
  | 'numberChanges'
  | 'numberChangesMsg'
  | 'pleaseEnterCurrentPassword'
  | 'mobileNumberInvalid'
  | 'enterMobileNumber'
  | TopUpAmounts
  | 'GettingLocation'
  | TransactionTypes
  | 'validation_name'
  | 'NamePlaceholder'
  | 'notificationDetailHeader'
  | 'setPasswordPlaceHolder'
  | 'service_not_available_msg'
  | 'achieved_on'
  | 'delete_account'
  | 'delete_account_msg'
  | DestinationAndTime
  | 'exchangeRate'
  | Newest
  | 'NewScheduleHeaderTitle'
  | 'share_ride_message'
  | 'you_can_locate_me_at'
  | 'share_your_trip'
  | 'No_of_passengers'
  | 'maxLuggageCapacityMsg'
  | 'trip_reminder_noti'
  | 'trip_confi_noti'
  | 'upcoming_reminder'
  | 'setDestinationHome'
  | 'viewDestination'
  | 'removeDestination'
  | 'tollAdded'

/** What most translations cover. */
type Usual = Exclude<Common | Taxi, Seldom>

/** The parcel's main road, without proof, measures and returns. */
type PlainParcel =
  | 'INTROPAGE_PARCEL'
  | 'INTROPAGE__PARCEL_DESCRIPTION'
  | 'canceldeliverybtntitle'
  | 'Areyoucanceldelivery'
  | 'btnContinueDelivery'
  | 'delivery_no'
  | 'lblParcel'
  | 'parcelId'
  | 'TotalDeliveryTitle'
  | 'NewParcelRequsetHeaderTitle'
  | 'NewParcelRequsetScheduleHeaderTitle'
  | 'parcelScheduleReminder'
  | 'WaitingforParcel'
  | 'WaytoParcel'
  | 'ParcelTripDescription'
  | 'E_parcel_message'
  | 'ESignatureHeaderTitle'
  | 'btnClear'
  | 'package'
  | 'delivered'
  | 'myOrder'
  | 'myNewOrder'
  | 'noScheduleDeliveriesTitle'
  | 'noUpcomingDeliveriesTitle'
  | 'deliveries'
  | 'let_s_pick_parcel'
  | 'ParcelReceived'

/**
 * Covers parcels but not taxis: the inner `Exclude` takes the taxi keys out of `Usual` before
 * `PlainParcel` joins. The names below restore much of what `Seldom` had removed; `acceptRide`,
 * for example, is absent from `Usual` and required again here.
 */
export type LatvianKeys =
  | Exclude<Exclude<Usual, Taxi> | PlainParcel, 'TripNumber'>
  | 'acceptRide'
  | 'Pickedup'
  | 'Approaching'
  | 'Monthly'
  | 'Yearly'
  | PlacesAndTips
  | 'withdraw_confirmation_message'
  | PickupChanges
  | 'CashPending_Status'
  | 'Male'
  | 'Female'
  | 'setDestination'
  | 'setPasswordPlaceHolder'
  | CancelledDelivery
  | 'sender'
  | 'recipient'
  | 'NewMultiParcelHeaderTitle'
  | 'NewBroadcastParcelHeaderTitle'

/**
 * Goes the opposite way from the types built on `Usual`: it starts from six whole parts and lists
 * what stays English, so a new key in any of them is required here until it is listed. The nested
 * `Exclude` keeps `btnSwipe` off that list, leaving the other 14 keys of `Newest` on it.
 */
export type AmharicKeys = Exclude<
  Common | Taxi | Rental | Food | Cargo | Parcel,
  | 'Error_1005'
  | 'Withdraw_Status'
  | 'achieved_on'
  | 'delete_account'
  | 'delete_account_msg'
  | DestinationAndTime
  | Exclude<Newest, 'btnSwipe'>
  | 'tollAdded'
  | 'rate_food_deliver_msg'
  | 'parcelNote'
  | 'parcelPickUpNotes'
  | 'parcelDropOffNotes'
  | 'btnReplace'
  | 'btnReturn'
  | 'btnCompleteReturn'
  | 'ParcelReplaced'
  | 'returned'
  | 'replaced'
  | 'parcelReplace'
  | 'parcelReturn'
  | 'pickUpConfirmation'
  | 'parcelReturnConfirm'
  | 'parcelReplaceConfirm'
  | 'parcelConfirmation'
  | 'parcelReplaceNotes'
  | 'parcelReturnNotes'
>

/**
 * The exclusion applies to the united set, so `PackageType` and the `NewestFood` keys drop out
 * whichever part they come from. `PlacesAndTips` has to be added back because `Seldom` keeps it
 * out of `Usual`.
 */
export type PashtoKeys =
  | Exclude<Usual | Rental | Food | PlainParcel, 'PackageType' | NewestFood>
  | PlacesAndTips
  | CancelledDelivery
  | 'sender'
  | 'recipient'

/**
 * An alias, so any change to the Pashto list also changes what the Persian table must contain.
 * Give it a union of its own once the two tables differ.
 */
export type PersianKeys = PashtoKeys

/**
 * Has no food or parcel texts apart from the two notices of a cancelled delivery.
 * `CashPending_Status` and the top-up texts are named because `Seldom` removes them from `Usual`.
 */
export type ArabicKeys =
  | Exclude<Usual, 'SavedPlaces' | NothingFound | 'TripNumber'>
  | 'CashPending_Status'
  | TopUpAmounts
  | CancelledDelivery

/**
 * Takes `Food` without the `NewestFood` cut that Pashto, Russian and the second Spanish table
 * make. Unlike the first Arabic table, it does not leave out `TripNumber`.
 */
export type Arabic2Keys =
  | Exclude<Usual | Food, 'SavedPlaces' | 'Pending_Status' | NothingFound>
  | 'gender'
  | 'Male'
  | 'Female'
  | TopUpAmounts
  | CancelledDelivery

/**
 * Extends the second Arabic table, so a key added there is required here too. It restores
 * `SavedPlaces` and `NothingFound`, which that table excludes, while `Pending_Status` stays out.
 * The pattern drops wallet entries with `_delivery_` inside the key:
 * `transaction_type_delivery_fee` would go, but a key ending in `_delivery` would stay.
 */
export type Arabic3Keys =
  | Arabic2Keys
  | 'Error_1005'
  | 'Monthly'
  | 'Yearly'
  | 'SavedPlaces'
  | 'SelectExtraLuggage'
  | 'SelectExtraLuggageDescription'
  | 'CashPending_Status'
  | 'PromoCodeApplied'
  | 'editPhoneNumberHeader'
  | 'numberChanges'
  | 'numberChangesMsg'
  | 'GettingLocation'
  | NothingFound
  | Exclude<TransactionTypes, `${string}_delivery_${string}` | 'transaction_type_vendor_payout'>
  | 'notificationDetailHeader'
  | 'setPasswordPlaceHolder'
  | 'achieved_on'
  | 'amountCashCollect'
  | 'amountWallet'
  | 'totalTripAmount'
  | 'driverRatings'
  | 'share_ride_message'
  | 'you_can_locate_me_at'
  | 'No_of_passengers'

/**
 * Ride, queue and toll texts are removed one by one instead of excluding `Taxi` whole, as Latvian
 * does. A new taxi key is therefore required here unless it joins this list or `Seldom`.
 */
export type KurdishKeys =
  | Exclude<
      Usual | Food,
      | 'Pending_Status'
      | NothingFound
      | 'Howwasyourrider'
      | 'lblNormal'
      | 'taxiScheduleReminder'
      | 'NewRequsetScheduleHeaderTitle'
      | 'Waitingforrider'
      | 'Waytorider'
      | 'canceltripbtntitle'
      | 'enterTokanNumber'
      | 'AddTocken'
      | 'EnterNo'
      | 'Areyoucanceltrip'
      | 'btnSubmit'
      | 'trip_no'
      | 'enter_in_queue'
      | 'enter_in_queue_message'
      | 'leave_from_queue'
      | 'queue_waiting'
      | 'leave_message'
      | 'let_s_pick_passenger'
      | 'queue_entered_area'
      | 'tolls'
      | 'extraSurgePrice'
      | 'ViewTollsHeaderTitle'
      | 'AddTollTitle'
      | 'Corporate'
      | 'Outstation'
      | 'Shuttle'
      | 'noScheduleTripsTitle'
      | 'QueueNumberTitle'
      | 'TokenBooking'
      | 'ScanTokenQr'
    >
  | 'Pickedup'
  | 'Approaching'
  | PlacesAndTips
  | PickupChanges
  | 'NewScheduleHeaderTitle'
  | 'share_ride_message'
  | 'you_can_locate_me_at'
  | 'share_your_trip'
  | 'No_of_passengers'
  | 'maxLuggageCapacityMsg'

/**
 * Starts from the full parts rather than `Usual`, so the keys in `Seldom` are not taken out here.
 * Of the 15 keys in `Newest` only five are left in English, and adding another to that group does
 * not excuse this table from it.
 */
export type HebrewKeys = Exclude<
  Common | Taxi,
  | 'tax'
  | 'paymentMessage'
  | 'withdraw_payment'
  | 'mockLocationAlertMessage'
  | 'mockLocationAlertTitle'
  | 'autoTimeAlertMessage'
  | 'tolls'
>

/**
 * Only two of the three `NothingFound` keys are excluded; the text about missing plans is not.
 * `in`, `NewScheduleHeaderTitle` and `No_of_passengers` come back from `Seldom`.
 */
export type PolishKeys =
  | Exclude<Usual, 'SavedPlaces' | 'no_service_type_found' | 'no_vehicle_found' | 'TripNumber'>
  | 'in'
  | 'NewScheduleHeaderTitle'
  | 'No_of_passengers'
  | Unread
  | 'award_not_available_msg'
  | 'award_share_message'
  | 'award_subject'
  | 'vehicle_not_assigned'

/**
 * Covers taxi, food and the parcel's main road, but leaves the bill and order outcome texts named
 * here in English. Those names are a fixed list, so a new key in `Food` is required at once.
 */
export type RussianKeys =
  | Exclude<
      Usual | Food | PlainParcel,
      | 'PendingRegistration'
      | 'PendingRegistrationMsg'
      | 'SavedPlaces'
      | 'destination_changed'
      | 'order_no'
      | 'TotalItems'
      | 'BillDetails'
      | 'Itemtotal'
      | 'Taxes'
      | 'DeliveryFee'
      | 'order_delivered_msg'
      | 'order_cancelled_partner'
      | 'order_cancelled_user'
      | 'order_cancelled_admin'
      | 'Variant'
      | 'AddOns'
      | NewestFood
    >
  | Unread
  | 'vehicle_not_assigned'

/**
 * Bypasses `Usual`: moving a key into `Seldom` does not release this table from it, but moving it
 * into `Newest` does.
 */
export type SpanishKeys = Exclude<
  Common | Taxi,
  'Withdraw_Status' | 'delete_account' | 'delete_account_msg' | Newest
>

/**
 * `ParcelReceived` is the one key taken from the parcel's main road; the rest of `PlainParcel` is
 * not asked for.
 */
export type Spanish2Keys =
  | Exclude<
      Usual | Food,
      | 'Contacts'
      | 'payment_mode'
      | 'request_time'
      | 'SavedPlaces'
      | NothingFound
      | 'no_service_area_assigned'
      | 'TaptoViewOrders'
      | NewestFood
    >
  | 'ParcelReceived'
  | 'ContactUS'
  | Unread

/**
 * Twelve error texts stay in English by name, and `Error_1005` is already absent because `Seldom`
 * removes it. `paymentMessage` belongs to `Newest`, hence to `Seldom`, and so must be added
 * explicitly.
 */
export type Spanish3Keys =
  | Exclude<
      Usual,
      | 'Error_402'
      | 'Error_1001'
      | 'Error_1002'
      | 'Error_1003'
      | 'Error_1004'
      | 'Error_2001'
      | 'Error_2002'
      | 'Error_2003'
      | 'Error_2004'
      | 'Error_3001'
      | 'Error_4001'
      | 'Error_4002'
      | 'Contacts'
      | 'start'
      | 'payment_mode'
      | 'request_time'
      | 'arrived'
      | 'Home'
      | 'SavedPlaces'
      | 'you_have_not_subscribe_to_any_plans'
      | 'TripNumber'
      | 'taxiScheduleReminder'
    >
  | 'paymentMessage'
  | 'ContactUS'
  | Unread

/**
 * Differs from the third Spanish table in two keys: `paymentMessage` is not wanted, and `Home`,
 * which that table leaves out, is. Other changes to the third table carry over to this one.
 */
export type Spanish4Keys = Exclude<Spanish3Keys, 'paymentMessage'> | 'Home'

/**
 * `SavedPlaces` is excluded here but not in the second French table, so a table cannot be moved
 * from one type to the other unchanged.
 */
export type FrenchKeys =
  | Exclude<Usual | PlainParcel, 'Contacts' | 'SavedPlaces' | 'TripNumber'>
  | 'ContactUS'
  | Unread
  | 'vehicle_not_assigned'

/**
 * Has no parcel texts, unlike the first French table, but asks for those of saved places and tips.
 */
export type French2Keys = Exclude<Usual, NothingFound | 'TripNumber'> | PlacesAndTips | Unread

/** Takes a table's own entries, and refuses at compile time a key too many or too few. */
export const covering =
  <Key extends string>() =>
  <Entries extends Record<Key, string>>(
    entries: Entries & Record<Exclude<keyof Entries, Key>, never>,
  ): Record<Key, string> =>
    entries

/** Entries that a table covers with the English text itself. */
export const inEnglish = <Key extends keyof typeof EnglishStrings>(...keys: Key[]) =>
  Object.fromEntries(keys.map(key => [key, EnglishStrings[key]])) as Record<Key, string>
