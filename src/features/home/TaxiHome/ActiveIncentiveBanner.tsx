/*
 * Asks for the driver's ongoing incentives and shows a bar that opens their list, handing over
 * what was loaded here. The server is only asked if the company has incentives switched on.
 * Nothing is drawn if they are off, if the request failed or if there are none.
 */
import { useCallback } from 'react'
import { Image, StyleSheet, Text, View } from 'react-native'
import { useSelector } from 'react-redux'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { OngoingIncentive } from '#/core/records/promotions'
import { type State, store } from '#/core/store/store'
import { IncentiveApi } from '#/net/clients/IncentiveApi'
import { Strings } from '#/strings/Strings'
import { Clickable } from '#/ui/buttons/Clickable'
import { type Load, useLoaded } from '#/ui/screen/useLoaded'
import { textStyle } from '#/ui/textStyle'

type Props = { service_type: number }

/** Leads to the bonuses that the driver can earn now. */
export function ActiveIncentiveBanner({ service_type }: Props) {
  // Read through a selector, so settings that arrive after the first render still bring up the
  // banner.
  const isOffered = useSelector(
    ({ session }: State) => session.company_config?.module_config.incentive_enabled === 'Y',
  )
  // `useCallback` keeps the load function the same from render to render until the setting or the
  // service changes.
  const { status, data: incentives } = useLoaded(
    useCallback<Load<OngoingIncentive[]>>(
      (onSuccess, onError) => {
        // An empty list answers at once, without a request.
        if (!isOffered) return onSuccess([])
        const driver = store.getState().session.user?.id
        // A reply without a list must become an empty one. Undefined would look like a request
        // still running, and the blank bar would stay.
        IncentiveApi.getActiveIncentive(driver, service_type, found => onSuccess(found ?? []), onError)
      },
      [isOffered, service_type],
    ),
  )

  // This check comes before the one for missing data, because a failed load may have no data
  // either and would then keep the blank bar.
  if (!isOffered || status === 'failed' || incentives?.length === 0) return null
  // The space is kept until the answer comes: if there are bonuses, no button must move away from under the driver's
  // thumb.
  if (!incentives) return <View style={styles.bar} />
  return (
    <Clickable
      checkInternet
      style={[styles.bar, styles.shown]}
      onPress={() => NavigationService.push('IncentiveList', { incentives, service_type })}
    >
      <Image source={Images.ic_incentive_dashboard} style={styles.icon} />
      <Text style={styles.title}>{Strings.incentives}</Text>
    </Clickable>
  )
}

/**
 * The placeholder uses `bar` alone and the banner adds only a colour, so both are 48 high and the
 * swap moves nothing.
 */
const styles = StyleSheet.create({
  bar: {
    height: 48,
    flexDirection: 'row',
    alignItems: 'center',
    gap: SizeScale.size12,
    paddingHorizontal: SizeScale.size16,
  },
  shown: { backgroundColor: Colors.SecondaryColor700 },
  icon: { width: 24, height: 24, tintColor: Colors.Defaultwhite },
  title: textStyle('bold', 16, Colors.Defaultwhite),
})
