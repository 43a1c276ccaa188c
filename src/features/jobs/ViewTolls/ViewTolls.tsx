/*
 * Lists the tolls of one job, each with its date and its amount. The route params go to a hook
 * that loads the rows, and each row formats its own values, adding a converted amount when the
 * session has a second currency. The header arrow and the Android back button both lead to the
 * previous screen.
 */
import { useEffect } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { useSelector } from 'react-redux'
import { handleAndroidBackButton } from '#/app/AndroidBackButton'
import { NavigationService } from '#/app/NavigationService'
import type { RouteParams } from '#/app/RouteParams'
import type { State } from '#/app/store/store'
import { Colors } from '#/config/Colors'
import { Fonts } from '#/config/Fonts'
import { Images } from '#/config/Images'
import { SizeScale } from '#/config/SizeScale'
import { Utils } from '#/resources/Utils'
import { Strings } from '#/strings/Strings'
import { MainContainer } from '#/ui/MainContainer'
import { ScrollContainer } from '#/ui/ScrollContainer'
import { type TollRow, useTolls } from './useTolls'

function Toll({ created_date, trip_tolls_amount, tolls_amount }: TollRow) {
  // The selector returns a boolean, so a row is drawn again for this only when a second currency
  // appears or disappears, not on other session changes.
  const hasSecondCurrency = useSelector(({ session }: State) => !!session.secondary_company_currency)
  // `??` passes over only null and undefined, so a zero counts as an amount: with
  // trip_tolls_amount 0 and tolls_amount 5 the row shows 0. With neither present it shows 0 as
  // well.
  const amount = trip_tolls_amount ?? tolls_amount ?? 0
  return (
    <View role="listitem" style={styles.row}>
      <Text style={styles.date}>{Utils.formatDate(created_date)}</Text>
      <View style={styles.amounts}>
        <Text style={styles.amount}>{Utils.formatAmount(amount)}</Text>
        {hasSecondCurrency && (
          <Text style={styles.second}>{Utils.formateAmountByCurrencyExchageRate(amount)}</Text>
        )}
      </View>
    </View>
  )
}

/** The tolls of a running job. */
export function ViewTolls({ route }: { route: { params: RouteParams['ViewTolls'] } }) {
  const tolls = useTolls(route.params)
  // The result of `handleAndroidBackButton` is returned to React as the effect's cleanup, so the
  // arrow function must keep its expression body. The empty dependency list registers the handler
  // once per mount.
  useEffect(
    () =>
      handleAndroidBackButton(() => {
        NavigationService.goBack()
        // By React Native's convention true means that the press was handled, so the default back
        // action does not follow `goBack`.
        return true
      }),
    [],
  )
  return (
    <MainContainer
      header={{
        title: Strings.ViewTollsHeaderTitle,
        light: true,
        left: { image: Images.ic_BackWhiteIcon, onPress: NavigationService.goBack },
      }}
    >
      <ScrollContainer>
        <View role="list" aria-label={Strings.ViewTollsHeaderTitle}>
          {tolls.map((toll, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: a toll has no id
            <Toll key={index} {...toll} />
          ))}
        </View>
      </ScrollContainer>
    </MainContainer>
  )
}

/**
 * On native, views do not shrink by default. `flexShrink` on the date lets a long one wrap instead
 * of pushing the amounts out of the row.
 */
const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    minHeight: SizeScale.size56,
    paddingHorizontal: SizeScale.size24,
    paddingVertical: SizeScale.size8,
    gap: SizeScale.size16,
    borderBottomWidth: 1,
    borderColor: Colors.BlackColor200,
  },
  date: {
    flexShrink: 1,
    color: Colors.BlackColor700,
    fontFamily: Fonts.name.regular,
    fontSize: Fonts.size._16px,
    textAlign: 'start' as 'auto',
  },
  amounts: { alignItems: 'flex-end' },
  amount: { color: Colors.Defaultblack, fontFamily: Fonts.name.semibold, fontSize: Fonts.size._18px },
  second: { color: Colors.BlackColor700, fontFamily: Fonts.name.regular, fontSize: Fonts.size._14px },
})
