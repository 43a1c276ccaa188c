import { type ComponentType, type FunctionComponent, lazy, Suspense, useEffect, useState } from 'react'
import { StyleSheet } from 'react-native'
import { leaveLaunchScreen } from '#/platform/launchScreen'
import { untilLoaded } from '#/platform/untilLoaded'
import { Spinner } from '#/ui/Spinner'
import { HeaderFirst } from '#/ui/screen/HeaderFirst'

type Urgency = {
  /** Loaded ahead for every driver who is signed in. */
  isUrgent?: boolean
  /** Loaded ahead for a driver who has chosen one of these services. */
  urgentFor?: readonly number[]
  /** A row of the side menu leads to it: loaded as soon as that is open, and drawn header first. */
  isInMenu?: boolean
}

const screens: (Urgency & { load: () => Promise<unknown> })[] = []
/** Not set until a driver has signed in. */
let chosenServices: readonly number[] | undefined

const isDue = ({ isUrgent, urgentFor }: Urgency) =>
  !!chosenServices && (isUrgent || chosenServices.some(service => urgentFor?.includes(service)))

/** A start that leads past the splash shows the page's art until its first screen has loaded. */
function LaunchEnd() {
  useEffect(leaveLaunchScreen, [])
  return null
}

type ChosenProps<Props> = { choose: () => ComponentType<Props>; props: Props }

/** Keeps the screen with which it opened: another one in its place would start anew. */
function Chosen<Props extends object>({ choose, props }: ChosenProps<Props>) {
  const [Screen] = useState(choose)
  return (
    <Suspense fallback={<Spinner style={styles.loading} />}>
      <Screen {...props} />
      <LaunchEnd />
    </Suspense>
  )
}

/**
 * A screen whose script loads when it first opens, so that the first screens stay light. Where there is no connection
 * it waits for one: a load that fails would take the whole application down. One that must open at once is urgent:
 * `loadUrgentScreens` gets its script ahead.
 */
export function onDemand<Props extends object>(
  load: () => Promise<FunctionComponent<Props>>,
  urgency: Urgency = {},
): FunctionComponent<Props> {
  let loaded: FunctionComponent<Props> | undefined
  const loadOnce = async () => {
    loaded ??= await untilLoaded(load)
    return loaded
  }
  screens.push({ ...urgency, load: loadOnce })
  if (isDue(urgency)) loadOnce()
  const Late: ComponentType<Props> = lazy(async () => ({ default: await loadOnce() }))
  // A late screen shows its spinner first, even when its script is there.
  const choose = () => loaded ?? Late
  return props => (
    <HeaderFirst value={!!urgency.isInMenu}>
      <Chosen choose={choose} props={props} />
    </HeaderFirst>
  )
}

/** For a driver who is about to work and may be called at any moment, for one of these services. */
export function loadUrgentScreens(services: readonly number[] = []): void {
  // Screens within screens become known only as those load.
  chosenServices = services
  for (const { load } of screens.filter(isDue)) load()
}

/** For a driver who looks at the side menu and is about to press one of its rows. */
export function loadMenuScreens(): void {
  for (const { load } of screens.filter(({ isInMenu }) => isInMenu)) load()
}

const styles = StyleSheet.create({ loading: { flex: 1 } })
