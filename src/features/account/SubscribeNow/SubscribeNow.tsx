/*
 * Lets the driver pick one plan for a service and buy it. The state lives in `useSubscribeNow`:
 * the loaded offers, the id of the chosen plan and whether a purchase is running. A tap on a row
 * only stores that plan's id; the button at the bottom then buys whichever plan is stored. When
 * the purchase succeeds, the hook tells the driver and closes the screen.
 */
import { StyleSheet, Text, View } from 'react-native'
import { isSameId } from '#/base/ids'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { Waiting } from '#/features/payments/Waiting'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { NoDataView } from '#/ui/screen/NoDataView'
import { ScrollContainer } from '#/ui/screen/ScrollContainer'
import { WhenLoaded } from '#/ui/screen/WhenLoaded'
import { textStyle } from '#/ui/textStyle'
import { SubscriptionPlanRow } from './SubscriptionPlanRow'
import { useSubscribeNow } from './useSubscribeNow'

const onAddMoneyClicked = () => NavigationService.navigate('WalletList')

/** The plans that the driver can buy for one service. */
export function SubscribeNow({ route }: { route: { params: RouteParams['SubscribeNow'] } }) {
  // No plan is chosen at first, and pressing the button then only shows an error toast. `isBuying`
  // can become true without a press: on mounting, the hook looks for an unanswered purchase for
  // this service and waits for it again.
  const { offers, selectedItem, isBuying, close, onClickedPlanSelect, onClickedSubscribeNow } =
    useSubscribeNow(route.params)
  const topUp = { label: 'Add money', image: Images.ic_AddWhite, onPress: onAddMoneyClicked }
  // Both ways out of `Waiting` just close the screen. Neither cancels the purchase, whose answer
  // the hook still receives and announces elsewhere. The subscribe button stands outside
  // `WhenLoaded`, so it is also there while the offers load or when there are none.
  return (
    <Waiting isWaiting={isBuying} onBack={close} onGoOn={close} message={Strings.plans_will_tell}>
      <MainContainer header={{ ...backHeader(Strings.SubscriptionHeaderTitle), right: [topUp] }}>
        <Text style={styles.notice}>{Strings.SubscribeInfo}</Text>
        <WhenLoaded loaded={offers}>
          {list =>
            list.length === 0 ? (
              <NoDataView message={Strings.you_have_not_subscribe_to_any_plans} />
            ) : (
              <ScrollContainer>
                <View role="radiogroup" aria-label={Strings.SubscriptionHeaderTitle} style={styles.plans}>
                  {list.map(({ plan, commission }) => (
                    <SubscriptionPlanRow
                      key={plan.id}
                      plan={plan}
                      commission={commission}
                      isSelected={isSameId(plan.id, selectedItem)}
                      onPress={() => onClickedPlanSelect(plan.id)}
                    />
                  ))}
                </View>
              </ScrollContainer>
            )
          }
        </WhenLoaded>
        <Button title={Strings.btnSubscribeNow} style={styles.button} onPress={onClickedSubscribeNow} />
      </MainContainer>
    </Waiting>
  )
}

const styles = StyleSheet.create({
  notice: {
    ...textStyle('regular', 14, Colors.BlackColor800),
    padding: SizeScale.size16,
    backgroundColor: Colors.BlackColor100,
  },
  plans: { padding: SizeScale.size16, gap: SizeScale.size16 },
  button: { margin: SizeScale.size16 },
})
