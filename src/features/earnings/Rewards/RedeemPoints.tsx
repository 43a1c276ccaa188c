/*
 * Lets the driver type a number of points and exchange them. The active points, the expiry date
 * and the terms arrive with the route, so the card at the top needs no request. useRedeemPoints
 * holds the typed text, works out its worth and sends the exchange.
 */
import { ScrollView, StyleSheet, Text } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { NavigationService } from '#/core/navigation/NavigationService'
import { headerWith } from '#/features/earnings/promotions'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { CustomTextInput } from '#/ui/inputs/CustomTextInput'
import { MainContainer } from '#/ui/screen/MainContainer'
import { textStyle } from '#/ui/textStyle'
import { cardsStyle, PointsCard, TitledCard } from './rewardParts'
import { type RedeemRoute, useRedeemPoints } from './useRedeemPoints'

/** Exchanges points for money. */
export function RedeemPoints({ route }: { route: RedeemRoute }) {
  const { activePoints, expiryDate, terms } = route.params
  // The keyboard's submit key calls `redeem` even while the button is disabled, so `redeem` checks
  // the text itself. `canRedeem` covers less than that check: too few or too many points leave the
  // button enabled, and a press then shows the reason.
  const { text, setText, worth, canRedeem, redeem } = useRedeemPoints(route)
  const title = Strings.MyRewardsHeaderTitle
  const header = headerWith(title, {
    image: Images.ic_PrivacyPolicyIcon,
    label: Strings.TermsandconditionsApplied,
    onPress: () => NavigationService.navigate('PromoWebView', { title, source: terms }),
  })
  // The field takes as many characters as `activePoints` has digits. With 250 points that is 3, so
  // 999 can still be typed, and `redeem` turns it down. The value "handled" lets a button react to
  // the first tap while the keyboard is open.
  return (
    <MainContainer header={header}>
      <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={cardsStyle}>
        <PointsCard
          label={Strings.active_points}
          points={activePoints}
          expiry={expiryDate}
          picture={Images.ic_RewardsSmallTrophy}
        />
        <TitledCard title={Strings.redeem_your_points}>
          <CustomTextInput
            label={Strings.enter_points}
            inputType="numeric"
            maxLength={String(activePoints).length}
            value={text}
            onChangeText={setText}
            onSubmitEditing={redeem}
          />
          {!!worth && <Text style={styles.worth}>{worth}</Text>}
          <Button title={Strings.redeem} disabled={!canRedeem} onPress={redeem} />
          <Button
            bordered
            title={Strings.HistoryHeaderTitle}
            onPress={() => NavigationService.navigate('RedeemHistory')}
          />
        </TitledCard>
      </ScrollView>
    </MainContainer>
  )
}

const styles = StyleSheet.create({
  worth: { ...textStyle('regular', 14, Colors.BlackColor700), alignSelf: 'flex-end' },
})
