import { type ComponentType, memo, type NamedExoticComponent, useEffect, useState } from 'react'
import { useSelector } from 'react-redux'
import { NavigationService } from '#/core/navigation/NavigationService'
import {
  type SessionRecord,
  type State,
  setSessionField,
  setTripField,
  store,
  type TripSlice,
} from '#/core/store/store'
import { useDateLocale } from './useDateLocale'

/** The props that a wrapped screen gets besides its own. */
export type StoreProps = {
  session: SessionRecord
  trip: TripSlice
  setSession: <Key extends keyof SessionRecord>(key: Key, value: SessionRecord[Key]) => void
  setTrip: <Key extends keyof TripSlice>(key: Key, value: TripSlice[Key]) => void
  dispatch: typeof store.dispatch
  /** A flag for this screen only. It is false at first. */
  loading: boolean
  setLoading: (loading: boolean) => void
}

type Navigation = { addListener(event: 'focus' | 'blur', listener: () => void): () => void }

const writers: Pick<StoreProps, 'setSession' | 'setTrip' | 'dispatch'> = {
  setSession: (key, value) => {
    store.dispatch(setSessionField(key, value))
  },
  setTrip: (key, value) => {
    store.dispatch(setTripField(key, value))
  },
  dispatch: store.dispatch,
}

const ENGLISH = { id: 1, keyword: 'en' }

function useFocusLog(navigation: Navigation | undefined): void {
  const [route] = useState(() => NavigationService.getScreen()?.name)
  useEffect(() => {
    if (!navigation) return
    const stops = [
      navigation.addListener('focus', () => console.log('Enters in', route)),
      navigation.addListener('blur', () => console.log('leaves from', route)),
    ]
    return () => {
      for (const stop of stops) stop()
    }
  }, [navigation, route])
}

/**
 * Put this between `WarpperComponent` and a screen that reads the store itself. The wrapper is rendered at each change of
 * the store, so with each new position of the driver. With this, the screen is not.
 */
export function withoutStore<Props extends object>(Screen: ComponentType<Props>) {
  const Still = memo(Screen) as unknown as ComponentType<object>
  return ({ session, trip, ...props }: Props & Pick<StoreProps, 'session' | 'trip'>) => <Still {...props} />
}

/** Gives a screen the current session and the driver's jobs from the store, and the functions to change them. */
export function WarpperComponent<Props extends object>(
  Screen: ComponentType<Props>,
): NamedExoticComponent<Omit<Props, keyof StoreProps>> {
  return memo(function Wrapped(props: Omit<Props, keyof StoreProps> & { navigation?: Navigation }) {
    const session = useSelector((state: State) => state.session)
    const trip = useSelector((state: State) => state.trip)
    const [loading, setLoading] = useState(false)
    useFocusLog(props.navigation)
    useDateLocale(session.language ?? ENGLISH)

    const storeProps: StoreProps = { session, trip, loading, setLoading, ...writers }
    return <Screen {...(props as unknown as Props)} {...storeProps} />
  })
}
