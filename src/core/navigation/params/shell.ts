import type { NavigatorScreenParams } from '@react-navigation/native'
import type { ImageSourcePropType } from 'react-native'
import type { Id } from '#/base/ids'
import type { CountryRecord } from '#/config/look/countries'
import type { DriverService } from '#/core/records/driver'

/** One of the values offered for a choice. */
export type ChoiceEntry = {
  /** "-1" means that the driver answers in his own words. */
  value: Id
  label: string
}

/** What the driver chose. */
type ChoiceResult = {
  /** The values in the order in which he chose them, separated by commas, or his own words. */
  value: string
  /** The labels in the order of the list, or his own words. */
  label: string[]
}

/**
 * A range of days. Its id is 1 for today, 2 for the last 7 days, 3 for the last 30, and 4 if the driver chose the days
 * himself.
 */
export type DateRangeChoice = { id: number; title: string; subTitle: string; startDate: Date; endDate: Date }

/** The home drawer's two screens. */
export type HomeDrawerParams = {
  /** The offline home. */
  Home: undefined
  /** The online home. */
  MainHome: { selectedArray?: DriverService[]; service_type?: number; isOwn?: boolean } | undefined
}

export type ShellParams = {
  /** The time at which the session ended, if it ended while the splash was showing. */
  Splash: { sessionEnded: number } | undefined
  /** The home drawer. `screen` says which of its two screens to show; if absent, the offline home. */
  Home: NavigatorScreenParams<HomeDrawerParams> | undefined
  /** Lets the driver choose one entry or several. `value` is the present choice, in the form of `ChoiceResult`. */
  MultiSelectList: {
    list?: ChoiceEntry[]
    value?: string
    single?: boolean
    title?: string
    onSelect?: (choice: ChoiceResult) => void
  }
  SelectCountry: { onSelect?: (country: CountryRecord) => void } | undefined
  UnderMaintainance: { message?: string; image?: ImageSourcePropType } | undefined
  Filter:
    | {
        filter?: Pick<DateRangeChoice, 'id' | 'startDate' | 'endDate'>
        onDone?: (choice: DateRangeChoice) => void
      }
    | undefined
}
