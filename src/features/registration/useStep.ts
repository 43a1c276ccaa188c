import { useFocusEffect, useNavigation, useRoute } from '@react-navigation/native'
import { useCallback, useEffect, useEffectEvent } from 'react'
import type { Id } from '#/base/ids'
import { OWNER_DRIVER, OWNER_VEHICLE } from '#/config/codes/Constants'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { handleAndroidBackButton } from '#/core/navigation/AndroidBackButton'
import { keepAsker } from '#/core/navigation/asker'
import type { VehicleStepParams } from '#/core/navigation/params/auth'
import { store } from '#/core/store/store'
import { sessionHandlers } from '#/net/request/judge'
import { Strings } from '#/strings/Strings'
import { backHeader } from '#/ui/screen/backHeader'
import type { ToolbarHeader } from '#/ui/screen/Toolbar'
import { type Load, useLoaded } from '#/ui/screen/useLoaded'
import { noteMissingSteps } from './missingSteps'
import { proveAgain, proveFirst, stopWaiting } from './proveAgain'
import { RegistrationFlow } from './RegistrationFlow'

/** The header of each step after the first: its arrow asks before the driver quits. */
export const stepHeader = (
  title: string,
  onSkip: () => void,
  offersSkip = EditionConfig.showSkipWhileRegister,
): ToolbarHeader => ({
  ...backHeader(title, RegistrationFlow.handleBackButton),
  right: offersSkip ? [{ text: Strings.btnSkip, onPress: () => onSkip() }] : [],
})

/** Binds the back button to the question about quitting, and gives the function that leads to the next step. */
export function useStep(step: number): (params?: VehicleStepParams) => void {
  const navigation = useNavigation()
  const route = useRoute()
  useFocusEffect(
    useCallback(() => {
      // Set here because only these steps send calls for which a newcomer needs a token.
      sessionHandlers.unknown = proveAgain
      stopWaiting()
    }, []),
  )
  const leave = (params?: VehicleStepParams) => {
    // A reply may come after the driver has skipped or quit the step. It must not replace the screen that he sees now.
    if (navigation.isFocused()) RegistrationFlow.navigateToNextScreen(step, params)
  }
  /**
   * The newcomer may have gone on with his registration on another phone meanwhile. If the server already has what this
   * step asks for, the next step opens.
   */
  const passOverIfTaken = async (endWait: () => void) => {
    // If the server does not answer, the newcomer stays at this step.
    const missing = await keepAsker(
      noteMissingSteps(store.getState().session.user?.id ?? '').catch(() => undefined),
    )
    endWait()
    if (missing && !missing[route.name]) leave()
  }
  const open = useEffectEvent(() => proveFirst(route, passOverIfTaken))
  useEffect(() => open(), [])
  // Only while the step is in front: a list of choices that lies over it must close by the back button as usual.
  useFocusEffect(
    useCallback(
      () =>
        handleAndroidBackButton(() => {
          RegistrationFlow.handleBackButton()
          return true
        }),
      [],
    ),
  )
  return leave
}

/** Whom a step asks about: the driver, or the vehicle that an earlier step has added. */
export type Subject = { isForDriver: boolean; vehicleId?: Id }

/**
 * A step that asks for what a list of the company names. It moves on at once when that list is empty, or when it is
 * about a vehicle and none was added. `load` must keep its identity.
 */
export function useListStep<Entry>(
  step: number,
  { isForDriver, vehicleId }: Subject,
  load: Load<Entry[] | undefined>,
) {
  const leave = useStep(step)
  const moveOn = () => leave(vehicleId === undefined ? undefined : { vehicleId })
  const lacksVehicle = !isForDriver && vehicleId === undefined
  const list = useLoaded<Entry[]>(
    useCallback(
      (onSuccess, onError) =>
        lacksVehicle ? onSuccess([]) : load(entries => onSuccess(entries ?? []), onError),
      [lacksVehicle, load],
    ),
  )
  const isEmpty = list.data?.length === 0
  const passOver = useEffectEvent(moveOn)
  useEffect(() => {
    if (isEmpty) passOver()
  }, [isEmpty])

  const ownerId = (isForDriver ? store.getState().session.user?.id : vehicleId) ?? ''
  return { list, moveOn, ownerId, type: isForDriver ? OWNER_DRIVER : OWNER_VEHICLE }
}
