import { useEffect } from 'react'
import { useSelector } from 'react-redux'
import { forgetDriver } from '#/actions/signOut'
import { BuildSettings } from '#/base/BuildSettings'
import { COMMON_USER_TYPE_DRIVER } from '#/config/codes/Constants'
import { specialCompanies } from '#/config/company/specialCompanies'
import { keepAsker } from '#/core/navigation/asker'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { UserRecord } from '#/core/records/driver'
import { type State, setSessionField, store } from '#/core/store/store'
import { driverId } from '#/features/account/signedIn'
import { workLeft } from '#/live/channel/goOffline'
import { type DriverDetail, DriverProfileApi, type VehicleRecord } from '#/net/clients/DriverProfileApi'
import { answerOf, orNothing } from '#/net/request/answerOf'
import { Strings } from '#/strings/Strings'
import { confirm, inform } from '#/ui/dialogs/confirm'
import { showErrorToast, showFailureToast } from '#/ui/dialogs/toasts'
import { type Load, useLoaded } from '#/ui/screen/useLoaded'

/** Gives an empty record when there is no vehicle or the server refuses it; a toast then says why. */
export const loadVehicle: Load<VehicleRecord> = async onLoaded => {
  const id = await keepAsker(DriverProfileApi.getAssignedVehicleId(true))
  if (!id) showErrorToast(Strings.Error_5002)
  onLoaded((id && (await orNothing(DriverProfileApi.getVehicleDetail(id)))) || {})
}

const loadUser: Load<UserRecord> = (onSuccess, onError) =>
  DriverProfileApi.getUserProfileAPI(driverId() ?? '', ({ user }) => onSuccess(user), onError)

/** The driver's gender and address. The server keeps them apart from the account, and may have none. */
const loadDetail: Load<DriverDetail> = (onSuccess, onError) =>
  DriverProfileApi.getDriverDetail(driverId() ?? '', onSuccess, onError)

const deleteProfile = () =>
  DriverProfileApi.updateDriverApi(
    { _path: driverId() ?? '', user_type: COMMON_USER_TYPE_DRIVER, is_deleted: 1 },
    () => {
      forgetDriver({ keepsCompany: BuildSettings.COMPANY_ID === specialCompanies.keepsCompany })
      NavigationService.reset('Splash')
    },
    showFailureToast,
  )

/**
 * A driver with work in hand cannot delete his account: nobody else could deliver what he carries, or hand in the money
 * that he has collected.
 */
function onDeleteClicked(): void {
  const left = workLeft()
  if (left || store.getState().session.isOnline) {
    inform({
      title: Strings.delete_account,
      message: [left, Strings.deletion_waits].filter(Boolean).join('\n'),
      cancelable: true,
    })
    return
  }
  confirm({
    title: Strings.delete_account,
    message: Strings.delete_account_msg,
    cancelable: true,
    favoursNo: true,
    onYes: deleteProfile,
  })
}

/** Any gender but M is shown as Female. */
function genderOf(detail: DriverDetail | undefined): 'Male' | 'Female' | undefined {
  if (!detail?.gender) return undefined
  return String(detail.gender).toUpperCase() === 'M' ? 'Male' : 'Female'
}

/** The part of the profile that the driver can edit. */
export type Profile = {
  user: UserRecord & { gender?: 'Male' | 'Female' }
  /** Missing if the driver's detail could not be loaded. Then `gender` is missing, too. */
  address?: string
  /**
   * Whether the server has a gender that is neither M nor F. The screen shows it as Female, but the driver has not
   * chosen that, so a save must not send it.
   */
  hasOtherGender?: boolean
}

export const loadProfile: Load<Profile> = async onLoaded => {
  const id = driverId() ?? ''
  const [{ user }, detail] = await Promise.all([
    DriverProfileApi.getUserProfileAPIPromise(id),
    orNothing(answerOf<DriverDetail>((...callbacks) => DriverProfileApi.getDriverDetail(id, ...callbacks))),
  ])
  onLoaded({
    user: { ...user, gender: genderOf(detail) },
    address: detail && (detail.address ?? ''),
    hasOtherGender: !!detail?.gender && !/^[mf]$/i.test(detail.gender),
  })
}

/**
 * Once the driver has saved a change, the store has a newer profile than the one that was loaded. The newer one is
 * shown, even if the next load fails.
 */
function useProfile() {
  const profile = useLoaded(loadUser)
  const { data } = profile
  useEffect(() => {
    if (data) store.dispatch(setSessionField('user', data))
  }, [data])
  const known = useSelector(({ session }: State) => session.user)
  return { ...profile, data: data && { ...data, ...known } }
}

export function usePersonalInfo() {
  const profile = useProfile()
  // The detail may arrive after the rest is shown, or not at all.
  const { data, isRefreshing, reload } = useLoaded(loadDetail)
  const detail = isRefreshing ? undefined : data
  const gender = genderOf(detail)
  const address = detail ? (detail.address ?? '') : undefined

  return {
    // After an edit the old profile must not be shown.
    profile: profile.isRefreshing ? { ...profile, status: 'loading' as const } : profile,
    gender,
    address,
    onDeleteClicked,
    onEditClicked: () =>
      NavigationService.navigate('EditProfile', {
        onSaved() {
          profile.reload()
          reload()
        },
      }),
  }
}
