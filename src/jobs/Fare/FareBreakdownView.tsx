/*
 * Lays out a fare as a list that runs from its parts to the total and the way it was paid. The
 * fare comes from the route or from the component's own props, and the calculation method decides
 * which set of parts is drawn. The total is worked out once, before drawing, and the same number
 * goes to the total row, the second currency and the wallet box, so these cannot disagree. The
 * parts themselves are shown as given and are not added up here.
 */
import type { ReactNode } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { useSelector } from 'react-redux'
import { PRICE_CALCULATION_TYPE_MANUAL } from '#/config/codes/Constants'
import type { FareBreakdown } from '#/config/codes/FareBreakdown'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import { SizeScale } from '#/config/look/SizeScale'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { State } from '#/core/store/store'
import { ChargeBlock } from '#/jobs/Fare/ChargeBlock'
import { FareRow } from '#/jobs/Fare/FareRow'
import { WalletBox } from '#/jobs/Fare/WalletBox'
import { restOf } from '#/jobs/TripEnd/restOf'
import { toNumber } from '#/live/fare/fareParts'
import { formateAmountByCurrencyExchageRate } from '#/rules/amounts'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { CommonStyle } from '#/ui/CommonStyle'
import { MainContainer } from '#/ui/screen/MainContainer'
import { ScrollContainer } from '#/ui/screen/ScrollContainer'
import { textStyle } from '#/ui/textStyle'
import { CalculatedFare, MeterFare, SurgeMark } from './FareParts'

/**
 * With a route this is a screen. Without one it is a part of another view, which may give its own title as children.
 * Nothing here uses it in that way. Others may, so keep it.
 */
type Props = FareBreakdown & { route?: { params?: FareBreakdown }; children?: ReactNode }

/** Shows of what parts the fare of a job is made up. */
export function FareBreakdownView({ route, children, ...own }: Props) {
  // The two sources are not merged: if the route has params, fare props given directly are
  // ignored.
  const fare = route?.params ?? own
  // Selecting a boolean instead of the currency itself means that this selector causes a new
  // render only when a second currency appears or goes away.
  const hasSecondCurrency = useSelector(({ session }: State) => !!session.secondary_company_currency)
  // With fromRating the total is taken as it is. Otherwise the discount still has to come off:
  // 100.10 with a discount of 5 gives 95.10.
  const total = fare.fromRating ? toNumber(fare.totalAmount) : restOf(fare.totalAmount, fare.discount)
  // A missing or different method falls to CalculatedFare. The name needs its capital letter, or
  // JSX would take it for a built-in element.
  const Parts =
    toNumber(fare.calculationMethod) === PRICE_CALCULATION_TYPE_MANUAL ? MeterFare : CalculatedFare
  // The title of the view itself stands in only for children that are null or undefined. The
  // second currency needs a tripType as well, but any defined value will do.
  return (
    <MainContainer>
      <ScrollContainer>
        <View style={styles.content}>
          {children ?? (
            <Text role="heading" style={styles.title}>
              {Strings.FareBreakdown}
            </Text>
          )}
          <View role="list" aria-label={Strings.FareBreakdown} style={styles.rows}>
            <SurgeMark fare={fare} />
            <Parts fare={fare} />
            <ChargeBlock
              title={Strings.transactionCharges}
              charges={fare.otherChargesArray}
              amount={fare.transactionChargesAmount}
            />
            <FareRow bold label={Strings.totalFare} amount={total}>
              {fare.tripType !== undefined && hasSecondCurrency && (
                <Text style={styles.second}>{formateAmountByCurrencyExchageRate(total)}</Text>
              )}
            </FareRow>
            <WalletBox total={total} fare={fare} />
          </View>
        </View>
      </ScrollContainer>
      <View style={CommonStyle.footStyle}>
        <Button title={Strings.btndone} onPress={NavigationService.goBack} />
      </View>
    </MainContainer>
  )
}

const styles = StyleSheet.create({
  content: { padding: SizeScale.size16, gap: SizeScale.size12 },
  rows: { gap: SizeScale.size12 },
  title: textStyle('bold', 22, Colors.Defaultblack),
  second: { color: Colors.BlackColor700, fontFamily: Fonts.name.regular, fontSize: Fonts.size._14px },
})
