import { type ComponentType, type FunctionComponent, lazy, Suspense, useEffect, useState } from 'react'
import { StyleSheet } from 'react-native'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { leaveLaunchScreen } from '#/platform/launchScreen'
import { holdBuild } from '#/platform/serviceWorker'
import { untilLoaded } from '#/platform/untilLoaded'
import { Spinner } from '#/ui/Spinner'
import { HeaderFirst } from '#/ui/screen/HeaderFirst'

type Urgency = {
  /** Loaded ahead for every driver who is signed in. */
  isUrgent?: boolean
  /** Loaded ahead for a driver who has chosen one of these services. */
  urgentFor?: readonly number[]
  /** The side menu leads to it. It is loaded as soon as the menu is open, and its header is drawn first. */
  isInMenu?: boolean
}

const screens: (Urgency & { load: () => Promise<unknown> })[] = []
/** Not set until a driver has signed in. */
let chosenServices: readonly number[] | undefined

const isDue = ({ isUrgent, urgentFor }: Urgency) =>
  !!chosenServices && (isUrgent || chosenServices.some(service => urgentFor?.includes(service)))

/**
 * If the application starts without the splash, as with a request, the page's art shows until the first screen has loaded.
 * This removes it. It also has the build kept, as the splash does: without a word from the page the service worker would
 * take the build for broken after some such starts.
 */
function LaunchEnd() {
  useEffect(() => {
    leaveLaunchScreen()
    holdBuild({ awaitsSignedUpdate: !!EditionConfig.deploymentKey })
  }, [])
  return null
}

type ChosenProps<Props> = { choose: () => ComponentType<Props>; props: Props }

/** Keeps the component with which the screen has opened. With another one in its place the screen would start anew. */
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
 * Makes a screen whose script is loaded only when it first opens, so that the application starts quickly. Without a
 * connection it waits for one, because a failed load would bring the whole application down. `loadUrgentScreens` loads
 * the scripts of urgent screens ahead.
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
  // A component of `lazy` first shows the spinner, even if its script is there. So it is only used while the script is
  // missing.
  const choose = () => loaded ?? Late
  return props => (
    <HeaderFirst value={!!urgency.isInMenu}>
      <Chosen choose={choose} props={props} />
    </HeaderFirst>
  )
}

/** Loads the screens that must open at once for a driver who works these services. */
export function loadUrgentScreens(services: readonly number[] = []): void {
  // Kept for later, because screens inside other screens register only when those load.
  chosenServices = services
  for (const { load } of screens.filter(isDue)) load()
}

/** Loads the screens of the side menu, of which the driver will probably press one now. */
export function loadMenuScreens(): void {
  for (const { load } of screens.filter(({ isInMenu }) => isInMenu)) load()
}

const styles = StyleSheet.create({ loading: { flex: 1 } })
