import { useEffect, useEffectEvent, useState } from 'react'
import { BuildSettings } from '#/base/BuildSettings'
import type { Coordinates } from '#/base/geo'
import type { Id } from '#/base/ids'
import { fullName } from '#/base/joinWords'
import type { UserRecord } from '#/core/records/driver'
import { setSessionField, store } from '#/core/store/store'
import { showFailure } from '#/features/auth/failures'
import { subCompaniesAt } from '#/features/auth/subCompaniesAt'
import { getLatestLocation } from '#/live/location/LocationService'
import { untilRegionsKnown } from '#/live/location/operationArea'
import type { OperationalArea } from '#/net/clients/RegistrationRecords'
import { registerApi } from '#/net/clients/registerApi'
import { untilAnswered } from '#/net/needs'
import { Strings } from '#/strings/Strings'
import { showActionSheet } from '#/ui/choices/ActionSheet'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { showErrorToast, showFailureToast } from '#/ui/dialogs/toasts'
import { useKeptForm } from '#/ui/forms/useForm'
import { useKept } from '#/ui/forms/useKept'
import { useTurns } from '#/ui/turns'

type SubCompany = ReturnType<typeof subCompaniesAt>[number]

const hasModule = (name: 'sub_company' | 'operational_area' | 'operator') =>
  store.getState().session.company_config?.module_config[`${name}_enabled`] === 'Y'

/**
 * Where the newcomer belongs if the company is divided. His position decides the sub-company; he chooses the area and
 * the operator himself.
 */
export function useDivisions() {
  const form = useKeptForm({ operationalArea: '', operator: '' }, 'divisions')
  /** `undefined` until the position is known. */
  const [located, setLocated] = useState<{ subCompany?: SubCompany }>()
  /** `undefined` until the list has loaded. Nobody can register before that, or he would join the wrong company. */
  const [areas, setAreas] = useState<OperationalArea[]>()
  const [area, setArea] = useKept<OperationalArea | undefined>('area', undefined)
  const [operators, setOperators] = useState<UserRecord[]>([])
  const [operator, setOperator] = useKept<UserRecord | undefined>('operator', undefined)
  const [isSelectOperator, setIsSelectOperator] = useKept('isSelectOperator', false)
  const areaTurns = useTurns()
  const operatorTurns = useTurns()

  function getOperators(
    companyId: Id,
    showsSpinner: boolean,
    tell = showsSpinner ? showFailure : showFailureToast,
  ) {
    if (!hasModule('operator')) return
    // Only the first failure is shown. When the network is back the list is loaded again, and that may fail silently.
    const turn = operatorTurns.next(() => getOperators(companyId, false, () => {}))
    if (showsSpinner) ProgressDialog.show()
    registerApi.getOperators(
      companyId,
      reply => {
        if (showsSpinner) ProgressDialog.hide()
        if (turn.isLatest()) setOperators(reply?.users ?? [])
      },
      (message, errorCode) => {
        turn.hasFailed()
        tell(message, errorCode)
      },
    )
  }

  function loadDivisionsOf(company_id: Id, showsSpinner: boolean, tell = showFailureToast) {
    if (!hasModule('operational_area')) {
      setAreas([])
      return getOperators(company_id, showsSpinner)
    }
    const turn = areaTurns.next(() => loadDivisionsOf(company_id, false, () => {}))
    registerApi.getOperationalArea(
      { company_id },
      list => {
        if (!turn.isLatest()) return
        setAreas(list ?? [])
        if (!list?.length) getOperators(company_id, false)
      },
      (message, errorCode) => {
        if (turn.hasFailed()) setAreas(errorCode === undefined ? undefined : [])
        tell(message, errorCode)
      },
    )
  }

  function settleAt(place: Coordinates) {
    const [subCompany] = subCompaniesAt(place, store.getState().session.opearation_region)
    setLocated({ subCompany })
    loadDivisionsOf(subCompany?.id ?? BuildSettings.COMPANY_ID, true)
  }

  /** Without a position the newcomer can still fill in the form. `check` then tells him what is missing. */
  async function locate(): Promise<void> {
    if (!(await untilAnswered('settings'))) return
    if (!hasModule('sub_company')) loadDivisionsOf(BuildSettings.COMPANY_ID, false)
    else if (await untilRegionsKnown()) getLatestLocation().then(settleAt, () => {})
  }

  const open = useEffectEvent(() => {
    locate()
    if (area) getOperators(area.company_id, false)
  })
  useEffect(() => open(), [])

  function chooseOperator(chosen: UserRecord | undefined) {
    setOperator(chosen)
    form.set('operator', chosen ? fullName(chosen) : '')
  }

  function chooseArea(chosen: OperationalArea) {
    setArea(chosen)
    form.set('operationalArea', chosen.company_name)
    chooseOperator(undefined)
    setOperators([])
    getOperators(chosen.company_id, true)
  }

  return {
    field: form.field,
    hasAreas: !!areas?.length,
    hasOperators: operators.length > 0,
    /** An operator does not count if the newcomer has switched the choice off again. */
    operator: isSelectOperator ? operator : undefined,
    isSelectOperator,
    setIsSelectOperator,

    selectOperationalArea: () =>
      showActionSheet(
        Strings.select_operational_area,
        (areas ?? []).map(each => ({ title: each.company_name, onPress: () => chooseArea(each) })),
      ),

    selectOperator: () =>
      showActionSheet(
        Strings.select_operator,
        operators.map(each => ({ title: fullName(each), onPress: () => chooseOperator(each) })),
      ),

    /** Shows the newcomer the first thing that is missing. Returns true if nothing is. */
    check(): boolean {
      if (areas?.length && !area) return form.refuse('operationalArea', Strings.validation_operational_area)
      if (operators.length && isSelectOperator && !operator)
        return form.refuse('operator', Strings.validation_operator)
      const isPlaced = !hasModule('sub_company') || !!located
      if (isPlaced && (areas || area)) return true
      showErrorToast(isPlaced ? Strings.something_went_wrong : Strings.msgNoLocationFound)
      // The message asks the newcomer to try again. That only helps if the position and the lists are loaded anew.
      locate()
      return false
    },

    /** Puts the area or sub-company, if there is one, into the session as the newcomer's company, and gives its key. */
    join(): string | undefined {
      const subCompany = located?.subCompany
      const joined = area
        ? { company_id: area.company_id, name: area.company_name, company_uuid: area.company_uuid }
        : subCompany && {
            company_id: subCompany.id,
            company_uuid: subCompany.company_uuid,
            currency: subCompany.currency,
          }
      if (joined)
        store.dispatch(setSessionField('company', { ...store.getState().session.company, ...joined }))
      return joined?.company_uuid
    },
  }
}
