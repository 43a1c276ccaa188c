/*
 * Shows the driver's reward points, the history of rewards and a button that leads to the
 * exchange. It loads in two steps: RewardsUI waits for the active program, then mounts Standing,
 * which loads the points and the history of that program. After an exchange, `onRedeemed` raises a
 * count, and Standing starts anew.
 */
import { Image, StyleSheet, View } from 'react-native'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { RewardEntry, RewardProgram } from '#/core/records/promotions'
import { headerWith } from '#/features/earnings/promotions'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { Clickable } from '#/ui/buttons/Clickable'
import { CommonStyle } from '#/ui/CommonStyle'
import { PagedList } from '#/ui/lists/PagedList'
import { MainContainer } from '#/ui/screen/MainContainer'
import { useIsTurned } from '#/ui/screen/useIsTurned'
import { WarpperComponent } from '#/ui/screen/WarpperComponent'
import { WhenLoaded } from '#/ui/screen/WhenLoaded'
import { cardsStyle, EntryRow, PointsCard, TitledCard } from './rewardParts'
import { useRewardProgram, useRewards } from './useRewards'

/**
 * An entry without a `reward_action_id` is titled as a welcome reward. The tap passes the entry
 * itself along, and the page with the details draws from it.
 */
const RewardRow = ({ item }: { item: RewardEntry }) => (
  <Clickable onPress={() => NavigationService.navigate('RewardHistoryDetails', { item })}>
    <EntryRow
      title={item.reward_action_id ? Strings.order_reward : Strings.welcome_reward}
      date={item.created_date}
      value={item.reward_value}
    >
      <Image source={Images.ic_RewardsSmallPoints} />
    </EntryRow>
  </Clickable>
)

/**
 * The program is already loaded here, so the hooks can use its id without a check. `total` is a
 * number in each case, because useRewards turns a missing or unreadable balance into 0, which
 * disables the button. The same total travels to the redeem screen, where it is the upper limit
 * for the exchange.
 */
function Standing({ program, onRedeemed }: { program: RewardProgram; onRedeemed: () => void }) {
  const { points, history, redeem } = useRewards(program, onRedeemed)
  const isTurned = useIsTurned()
  return (
    <WhenLoaded loaded={points}>
      {total => (
        <View style={[CommonStyle.containerStyle, cardsStyle]}>
          <View style={[styles.cards, isTurned && CommonStyle.horizontalContainerStyle]}>
            <View style={isTurned && CommonStyle.containerStyle}>
              <PointsCard
                label={Strings.total_points}
                points={total}
                expiry={program.end_date}
                picture={Images.ic_RewardsTrophy}
                backdrop={Images.ic_RewardsPointsBG}
              />
            </View>
            <TitledCard title={Strings.HistoryHeaderTitle} style={CommonStyle.containerStyle}>
              <PagedList
                list={history}
                empty={{ message: Strings.no_reward_history }}
                renderItem={RewardRow}
                refreshControl={undefined}
              />
            </TitledCard>
          </View>
          <Button title={Strings.redeem_now} disabled={total <= 0} onPress={() => redeem(total)} />
        </View>
      )}
    </WhenLoaded>
  )
}

function RewardsUI({ route }: { route: { key: string } }) {
  const { program, redeems, onRedeemed } = useRewardProgram(route)
  const header = headerWith(Strings.MyRewardsHeaderTitle, {
    image: Images.ic_SideHistoryicon,
    label: Strings.redeem_history,
    onPress: () => NavigationService.navigate('RedeemHistory'),
  })
  // `redeems` starts at 0 and becomes 1 after the first exchange. With the changed `key`, React
  // drops the old Standing and its state and mounts a new one. The count lives in RewardsUI,
  // outside of Standing, so it survives this. Without an active program nothing is drawn, and
  // useRewardProgram shows its notice.
  return (
    <MainContainer header={header}>
      <WhenLoaded loaded={program}>
        {active => active && <Standing key={redeems} program={active} onRedeemed={onRedeemed} />}
      </WhenLoaded>
    </MainContainer>
  )
}

/** The driver's points. */
export const Rewards = WarpperComponent(RewardsUI)

const styles = StyleSheet.create({ cards: { flex: 1, gap: SizeScale.size16 } })
