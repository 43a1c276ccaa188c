/*
 * Builds an English table with its own words for rewards, parcels and tax, laid over the shared
 * English. The coin is worded in two ways: titles and sharing messages take its name from {coin},
 * while counts and redeeming say "coins" outright. Another value for {coin} therefore changes
 * "Welcome {coin}" but leaves "Active Coins" as it is.
 */
import { EnglishStrings } from '#/strings/EnglishStrings'

/** Rewards are the brand's coins, a parcel is a package, and tax is a service charge. */
export const own = {
  MyRewardsHeaderTitle: '{coin}',
  reward_share_message:
    'Hi, I earned {coin} on Ride with {0} You can do the same and earn.\nDownload the app and get started!\n\n',
  refer_share_message:
    'I am inviting you to use {0} and to earn {coin}. Use this code {1} to signup. Download application from here. \n\n{2}',
  welcome_reward: 'Welcome {coin}',
  order_reward: 'Order {coin}',
  no_reward_history: 'No {coin} History Found',
  reward_not_available_msg: 'Sorry!!! Currently {coin} feature is not available for you!!!',
  reward_subject: 'Hey, I got {coin}',
  total_points: 'Total Coins',
  n_points: '{0} Coins',
  points_won: 'Coins Won',
  active_points: 'Active Coins',
  redeem_your_points: 'Redeem your coins',
  enter_points: 'Enter Coins',
  n_points_equal_to: '{0} coins = {1}',
  n_points_redeem: '{0} coins redeem',
  validation_redeem_points: 'Please enter redeem coins',
  validation_invalid_redeem_points: 'Please enter valid redeem coins',
  validation_exceed_redeem_points: 'Redeem coins can not be more than active coins.',
  validation_minimum_redeem_points: 'Redeem coins must be more than or equals {0} coins.',
  redeem_success_msg: 'Successfully {0} coins redeemed.',
  delivery_no: 'Package #{0}',
  lblParcel: 'Package',
  parcelId: 'Package id',
  NewParcelRequsetHeaderTitle: 'New Package Request',
  NewParcelRequsetScheduleHeaderTitle: 'New Package Schedule Request',
  parcelScheduleReminder: 'Package Schedule Reminder',
  WaitingforParcel: 'Waiting for Package to Pickedup',
  ParcelTripDescription: 'You have successfully delivered Package of',
  E_parcel_message: 'Enable Package service to get request for document/small package delivery.',
  ParcelReceived: 'Package Received',
  NewBroadcastParcelHeaderTitle: 'New Package order Request',
  parcelSent: 'Package Sent',
  parcelReceived: 'Package Received',
  parcelNote: 'Package Note',
  tax: '+ Service Charge',
  Taxes: 'Service Charges',
}

/**
 * Keys are matched by exact case, so ParcelReceived and parcelReceived are two entries and both
 * need the package wording. Numbered placeholders keep their meaning per key: with 50 and $5,
 * n_points_equal_to reads "50 coins = $5", while refer_share_message takes {0} for the app, {1}
 * for the code and {2} for where to download.
 */
export const RewardCoinOverrides = { ...EnglishStrings, ...own }
