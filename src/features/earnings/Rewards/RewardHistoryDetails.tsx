/*
 * Shows one reward with its points, id and time, and a link if a trip earned it. The whole entry
 * arrives in the route's params, so drawing it needs no request. A tap on the link loads the trip
 * behind a progress dialog and then pushes its page. The button at the bottom shares an invitation
 * to the app.
 */
import { ScrollView, StyleSheet, Text, View } from 'react-native'
import type { Id } from '#/base/ids'
import { REWARD_ACTION_TRIP } from '#/config/codes/Constants'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { shareInvitation } from '#/features/earnings/promotions'
import { tripApi } from '#/net/clients/tripApi'
import { formatDate } from '#/rules/dates'
import { StoreLines } from '#/rules/storePages'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { Clickable } from '#/ui/buttons/Clickable'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { textStyle } from '#/ui/textStyle'
import { cardsStyle, Detail, PointsCard, TitledCard } from './rewardParts'

/**
 * Both callbacks hide the dialog, since it would otherwise stay open after the request. On failure
 * nothing else happens here, and the driver stays on the page of the reward.
 */
function openTrip(id: Id): void {
  ProgressDialog.show()
  tripApi.getTripView(
    id,
    tripHistoryModel => {
      ProgressDialog.hide()
      NavigationService.push('TripDetail', { model: { tripHistoryModel } })
    },
    () => ProgressDialog.hide(),
  )
}

/**
 * The store lines are appended to the finished message. The referral invitation instead passes
 * them in as a parameter, so its text decides where they stand.
 */
const tellFriends = () =>
  shareInvitation(
    Strings.formatString(Strings.reward_share_message, EditionConfig.appDisplayName) + StoreLines(),
  )

/** One reward, and the trip for which it was given. */
export function RewardHistoryDetails({ route }: { route: { params: RouteParams['RewardHistoryDetails'] } }) {
  // `reward_action` goes through Number before it is compared, so the text "7" and the number 7
  // would count as the same action. The `!!` before `reward_action_id` makes the condition a
  // boolean. Without it, an id of 0 or an empty text would itself be drawn outside of a Text.
  const { _id, reward_value, reward_action, reward_action_id, created_date } = route.params.item
  return (
    <MainContainer header={backHeader(Strings.MyRewardsHeaderTitle)}>
      <ScrollView contentContainerStyle={cardsStyle}>
        <PointsCard label={Strings.points_won} points={reward_value} picture={Images.ic_RewardsPoints} />
        <TitledCard title={Strings.details}>
          <Detail label={Strings.transaction_id}>{String(_id).toUpperCase()}</Detail>
          {Number(reward_action) === REWARD_ACTION_TRIP && !!reward_action_id && (
            <Clickable style={styles.link} onPress={() => openTrip(reward_action_id)}>
              <Text style={styles.linkText}>{Strings.viewTrip}</Text>
            </Clickable>
          )}
          <View style={styles.rule} />
          <Detail label={Strings.date_n_time}>{formatDate(created_date, "DD MMM'YY hh:mm A", false)}</Detail>
        </TitledCard>
        <Button title={Strings.tell_your_friends} onPress={tellFriends} />
      </ScrollView>
    </MainContainer>
  )
}

const styles = StyleSheet.create({
  link: { minHeight: 44, alignSelf: 'flex-start', justifyContent: 'center' },
  linkText: textStyle('medium', 16, Colors.LightBlueColor800),
  rule: { height: 1, backgroundColor: Colors.BlackColor200 },
})
