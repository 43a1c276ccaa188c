import { useFocusEffect } from '@react-navigation/native'
import {
  type ComponentType,
  type ReactNode,
  useCallback,
  useEffect,
  useState,
  useSyncExternalStore,
} from 'react'
import { StyleSheet, View } from 'react-native'
import { exitApp, handleAndroidBackButton } from '#/core/navigation/AndroidBackButton'
import { useLinkLost } from '#/jobs/useLinkLost'
import { LinkLost } from '#/ui/LinkLost'
import { Covered } from '#/ui/screen/Covered'
import { WarpperComponent, withoutStore } from '#/ui/screen/WarpperComponent'
import type { JobControl } from './createJobControl'
import type { JobState } from './jobState'
import { MeterFareDialog } from './MeterFareDialog'
import { TollDialog } from './TollDialog'

/** A service's control, and the state that it writes. */
type Opening<Control, State> = {
  control: Control
  screen: { read(): State; subscribe(listener: () => void): () => void }
}

function leaveApplication(): true {
  exitApp()
  return true
}

/** `onBack` leaves the screen if the driver may put the job aside, and returns whether it has done so. */
type ScreenControl = JobControl & { onBack?(): boolean }

function useJobControl<Control extends ScreenControl, State>(create: () => Opening<Control, State>) {
  const [{ control, screen }] = useState(create)
  const state = useSyncExternalStore(screen.subscribe, screen.read)
  useEffect(() => control.open(), [control])

  useFocusEffect(
    useCallback(() => {
      control.onFocus()
      return handleAndroidBackButton(() => control.onBack?.() || leaveApplication())
    }, [control]),
  )
  return { control, state }
}

type FrameProps = { control: JobControl; state: JobState<unknown>; children: ReactNode }

/** The notice that the live link is lost, and the dialogs for a toll and the meter's fare, over any job's screen. */
function JobFrame({ control, state, children }: FrameProps) {
  const { isLost, onRetry } = useLinkLost(control.followsLink)
  return (
    <View style={styles.fill}>
      <Covered isCovered={isLost} style={styles.fill}>
        {children}
      </Covered>
      {isLost && <LinkLost onRetry={onRetry} onSos={control.isUnderWay() ? control.onSos : undefined} />}
      <TollDialog
        visible={state.isAddingToll}
        amount={state.tolls}
        onChange={control.onChangeToll}
        onAdd={control.onAddToll}
        onClose={control.onCloseToll}
      />
      <MeterFareDialog
        visible={state.showMeterPopup}
        typed={control.typedFare()}
        onClose={control.onAddMeterFare}
      />
    </View>
  )
}

/** Makes a service's on-trip screen from its control and its view. Each opening has a control of its own. */
export function onTripScreen<Params, Control extends ScreenControl, State extends JobState<unknown>>(
  create: (params: Params | undefined) => Opening<Control, State>,
  JobView: ComponentType<{ control: Control; state: State }>,
) {
  type Props = { route: { params?: Params } }

  function OnTripUI({ route }: Props) {
    const job = useJobControl(() => create(route.params))
    return (
      <JobFrame {...job}>
        <JobView {...job} />
      </JobFrame>
    )
  }
  return WarpperComponent(withoutStore(OnTripUI))
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
})
