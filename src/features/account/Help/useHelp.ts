/*
 * Fetches the reasons for help, opens the form for one of them, and sends what the driver has
 * written. The form is reached by a tap on a reason or, if the answer is an empty list, directly
 * in place of the list. Either way it gets its title, description and trip through the route's
 * params.
 */
import { StackActions, useNavigation, useRoute } from '@react-navigation/native'
import { useCallback } from 'react'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { type IssueReason, settingsApi } from '#/features/account/settingsApi'
import { driverId } from '#/features/account/signedIn'
import { companyId } from '#/net/clients/fields'
import { Strings } from '#/strings/Strings'
import { showToast } from '#/ui/dialogs/toasts'
import { useForm } from '#/ui/forms/useForm'
import { useLoaded } from '#/ui/screen/useLoaded'

/** If the company has no list of reasons, the form opens in place of the list. */
export function useIssueReasons({ trip_id, trip_type }: RouteParams['HelpList'] = {}) {
  const navigation = useNavigation()
  // `useCallback` keeps the loader the same function until the trip changes. The trip's fields are
  // dependencies one by one because the default `{}` is a new object at each render, and would
  // give a new loader each time.
  return useLoaded<IssueReason[]>(
    useCallback(
      (onSuccess, onError) => {
        const form = { title: Strings.HELP, description: Strings.helpDescription, trip_id, trip_type }
        // Without a `target` the stack would replace the route on top, and that may be a request that has opened
        // meanwhile.
        const giveWay = () =>
          navigation.dispatch({
            ...StackActions.replace('HelpDetails', form),
            target: navigation.getState()?.key,
          })
        settingsApi.getIssueListApi(
          { company_id: companyId(), user_type: 1, service_type: trip_type ?? 0 },
          reasons => (reasons.length > 0 ? onSuccess(reasons) : giveWay()),
          onError,
        )
      },
      [trip_id, trip_type, navigation],
    ),
  )
}

/**
 * A reason without a title gets '' here, which the form later sends as 'Help'.
 */
export const openIssueForm = (reason: IssueReason, job: RouteParams['HelpList']) =>
  NavigationService.navigate('HelpDetails', {
    title: reason.issue_title ?? '',
    description: reason.issue_description ?? '',
    trip_id: job?.trip_id,
  })

export function useIssueForm({ title, trip_id }: RouteParams['HelpDetails']) {
  const route = useRoute()
  const form = useForm({ message: '' })
  return {
    form,
    // The screen closes only once the server has taken the issue, so after a failure the text is
    // still there to be sent again.
    onSubmitClicked() {
      const { message } = form.values
      if (!message) return form.refuse('message', Strings.pleaseEnterDescription)
      const issue = { trip_id: trip_id || undefined, title: title || 'Help', description: message }
      settingsApi.submitIssueApi({ user_id: driverId(), user_type: 'D', ...issue }, () => {
        showToast(Strings.IssueSubmittedToast)
        NavigationService.close(route)
      })
    },
  }
}
