import type { NavigatorScreenParams } from '@react-navigation/native'
import type { ImageSourcePropType } from 'react-native'
import type { Id } from '#/base/ids'
import type { CountryRecord } from '#/config/look/countries'
import type { DriverService } from '#/core/records/driver'

/** One of the values offered for a choice. */
export type ChoiceEntry = {
  /** "-1" stands for an answer in the driver's own words. */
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

/** A range of days: 1 today, 2 the last 7, 3 the last 30, 4 the driver's own. */
export type DateRangeChoice = { id: number; title: string; subTitle: string; startDate: Date; endDate: Date }

/** The home drawer's two screens. */
export type HomeDrawerParams = {
  /** The offline home. */
  Home: undefined
  /** The online home. */
  MainHome: { selectedArray?: DriverService[]; service_type?: number; isOwn?: boolean } | undefined
}

export type ShellParams = {
  /** When the session ended while the splash was showing. */
  Splash: { sessionEnded: number } | undefined
  /** The home drawer: `screen` names the one of its screens to show, the offline home when absent. */
  Home: NavigatorScreenParams<HomeDrawerParams> | undefined
  /** One or several of the entries; `value` holds the present choice as `ChoiceResult` does. */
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
