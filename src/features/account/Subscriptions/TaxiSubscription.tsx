/*
 * Shows how the driver stands with his plan for one service, and offers the steps open to him.
 * `useSubscription` loads the standing, which is either a valid plan or an error message, possibly
 * with an assigned plan beside it. The first is drawn as a list of facts, the second as a notice.
 * The buttons stand outside the scrolled part, so they stay in view, and pulling the list down
 * loads the standing again.
 */
import { StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { SizeScale } from '#/config/look/SizeScale'
import type { RouteParams } from '#/core/navigation/RouteParams'
import {
  commissionSentence,
  durationText,
  hasLimitedDays,
  hasLimitedRides,
  remainingRidesText,
  ridesText,
} from '#/features/account/planRules'
import { rowStyles } from '#/features/account/rows'
import { formatAmount } from '#/rules/amounts'
import { formatDate, getDateFormat } from '#/rules/dates'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { SectionTitle } from '#/ui/SectionTitle'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { EmptyNotice } from '#/ui/screen/NoDataView'
import { ScrollContainer } from '#/ui/screen/ScrollContainer'
import { WhenLoaded } from '#/ui/screen/WhenLoaded'
import { textStyle } from '#/ui/textStyle'
import { useSubscription, type ValidPlan } from './useSubscription'

const Fact = ({ label, value }: { label: string; value: string }) => (
  <View style={rowStyles.row}>
    <Text style={styles.label}>{label}</Text>
    <Text style={styles.value}>{value}</Text>
  </View>
)

/**
 * The terms of the plan come first, then how much of it is left. The second part depends on what
 * is limited: with unlimited days but limited rides, it has the heading and the remaining rides
 * but no date, and with neither limited even the heading goes. `end_date` is the same value under
 * both labels; `auto_renew` decides whether it is called a renewal or an expiry.
 */
const Plan = ({ subscription: plan, assignedSubscription: assigned, commissionValue }: ValidPlan) => (
  <>
    <SectionTitle title={plan.commission_title} />
    <Fact label={Strings.SubscriptionPirceTitle} value={formatAmount(plan.plan_price)} />
    <Fact label={Strings.DurationTitle} value={durationText(plan)} />
    <Fact label={Strings.NumberRiderTitle} value={ridesText(plan)} />
    {(hasLimitedDays(plan) || hasLimitedRides(plan)) && <SectionTitle title={Strings.current_state} />}
    {hasLimitedDays(plan) && (
      <Fact
        label={assigned.auto_renew ? Strings.autoRenewTitle : Strings.ExpiresTitle}
        value={formatDate(assigned.end_date, getDateFormat())}
      />
    )}
    {hasLimitedRides(plan) && (
      <Fact label={Strings.NumberRideRemainingTitle} value={remainingRidesText(plan, assigned)} />
    )}
    {commissionValue && (
      <Text style={styles.commission}>{commissionSentence(plan, commissionValue, ' ')}</Text>
    )}
  </>
)

/** The driver's plan for any one service, not only for taxi. */
export function TaxiSubscription({ serviceType }: RouteParams['TaxiSubscription']) {
  const { standing, onClickSubscribeNow, onStopAutoRenew } = useSubscription(serviceType)
  // The mere presence of `errorMessage` tells the two kinds of standing apart, so a valid plan
  // must not carry that property, not even as undefined. It holds a key of `Strings`, not a text.
  // 'Error_5002', which `loadVehicle` also shows when it finds no vehicle, offers nothing to buy.
  // For other errors, an assigned plan turns the button from subscribing to renewing. The stop
  // button is decided separately, so it can appear below a valid plan or together with the renew
  // button.
  return (
    <WhenLoaded loaded={standing}>
      {shown => (
        <>
          <ScrollContainer refreshing={standing.isRefreshing} onRefresh={standing.reload}>
            {'errorMessage' in shown ? (
              <EmptyNotice message={Strings[shown.errorMessage]} />
            ) : (
              <Plan {...shown} />
            )}
          </ScrollContainer>
          {'errorMessage' in shown && shown.errorMessage !== 'Error_5002' && (
            <Button
              title={shown.assignedSubscription ? Strings.renewSubscription : Strings.btnSubscribeNow}
              style={styles.button}
              onPress={onClickSubscribeNow}
            />
          )}
          {!!shown.assignedSubscription?.auto_renew && (
            <Button
              title={Strings.stopAutoRenewSubscription}
              loading={standing.isRefreshing}
              style={styles.button}
              onPress={onStopAutoRenew}
            />
          )}
        </>
      )}
    </WhenLoaded>
  )
}

/** `TaxiSubscription` as a screen of its own. */
export const TaxiSubscriptionScreen = ({ route }: { route: { params: RouteParams['TaxiSubscription'] } }) => (
  <MainContainer header={backHeader(Strings.MySubscriptionHeaderTitle)}>
    <TaxiSubscription {...route.params} />
  </MainContainer>
)

const styles = StyleSheet.create({
  label: { ...textStyle('regular', 15, Colors.BlackColor700), flex: 1 },
  value: textStyle('semibold', 15),
  commission: { ...textStyle('regular', 15, Colors.BlackColor800), padding: SizeScale.size16 },
  button: { marginHorizontal: SizeScale.size16, marginBottom: SizeScale.size16 },
})
