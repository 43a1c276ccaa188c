import { useCallback, useState } from 'react'
import { forgetDriver } from '#/actions/signOut'
import { BuildSettings } from '#/base/BuildSettings'
import { COMMON_USER_TYPE_DRIVER } from '#/config/codes/Constants'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { UserRecord } from '#/core/records/driver'
import { driverId } from '#/features/account/signedIn'
import { type DriverDetail, DriverProfileApi, type VehicleRecord } from '#/net/clients/DriverProfileApi'
import { Strings } from '#/strings/Strings'
import { confirm } from '#/ui/dialogs/confirm'
import { showErrorToast, showFailureToast } from '#/ui/dialogs/toasts'
import { useLoaded } from '#/ui/screen/useLoaded'

/** Gives an empty record when there is no vehicle or it cannot be read; a toast then says why. */
export async function loadVehicle(onLoaded: (vehicle: VehicleRecord) => void): Promise<void> {
  const id = await DriverProfileApi.getAssignedVehicleId(true)
  if (id) {
    DriverProfileApi.getVehicleDetail(
      id,
      vehicle => onLoaded(vehicle ?? {}),
      () => onLoaded({}),
    )
  } else {
    showErrorToast(Strings.Error_5002)
    onLoaded({})
  }
}

const deleteProfile = () =>
  DriverProfileApi.updateDriverApi(
    { _path: driverId() ?? '', user_type: COMMON_USER_TYPE_DRIVER, is_deleted: 1 },
    () => {
      forgetDriver({ keepsCompany: BuildSettings.COMPANY_ID === '11' })
      NavigationService.reset('Splash')
    },
    showFailureToast,
  )

const onDeleteClicked = () =>
  confirm({
    title: Strings.delete_account,
    message: Strings.delete_account_msg,
    cancelable: true,
    favoursNo: true,
    onYes: deleteProfile,
  })

function genderOf(detail: DriverDetail | undefined) {
  if (!detail?.gender) return undefined
  return detail.gender.toUpperCase() === 'M' ? ('Male' as const) : ('Female' as const)
}

export function usePersonalInfo() {
  // It may come after the rest is shown, or not at all.
  const [detail, setDetail] = useState<DriverDetail>()
  const profile = useLoaded<{ user: UserRecord; vehicle: VehicleRecord }>(
    useCallback((onSuccess, onError) => {
      const id = driverId() ?? ''
      setDetail(undefined)
      const goOn = ({ user }: { user: UserRecord }) => {
        DriverProfileApi.getDriverDetail(id, setDetail)
        loadVehicle(vehicle => onSuccess({ user, vehicle }))
      }
      DriverProfileApi.getUserProfileAPI(id, goOn, onError)
    }, []),
  )
  const gender = genderOf(detail)
  const address = detail ? (detail.address ?? '') : undefined

  return {
    // After an edit the old profile must not be shown, nor be edited again.
    profile: profile.isRefreshing ? { ...profile, status: 'loading' as const } : profile,
    gender,
    address,
    onDeleteClicked,
    onEditClicked: () =>
      NavigationService.navigate('EditProfile', {
        user: { ...profile.data?.user, gender },
        address,
        onSaved: profile.reload,
      }),
  }
}
