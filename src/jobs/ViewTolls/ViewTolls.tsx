import { useEffect } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { useSelector } from 'react-redux'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import { SizeScale } from '#/config/look/SizeScale'
import { handleAndroidBackButton } from '#/core/navigation/AndroidBackButton'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { RouteParams } from '#/core/navigation/RouteParams'
import type { State } from '#/core/store/store'
import { amountOf, type TollRow } from '#/net/clients/tollCalls'
import { formatAmount, formateAmountByCurrencyExchageRate } from '#/rules/amounts'
import { formatDate } from '#/rules/dates'
import { Strings } from '#/strings/Strings'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { EmptyNotice } from '#/ui/screen/NoDataView'
import { ScrollContainer } from '#/ui/screen/ScrollContainer'
import { WhenLoaded } from '#/ui/screen/WhenLoaded'
import { textStyle } from '#/ui/textStyle'
import { useTolls } from './useTolls'

function Toll(toll: TollRow) {
  const hasSecondCurrency = useSelector(({ session }: State) => !!session.secondary_company_currency)
  const amount = amountOf(toll)
  return (
    <View role="listitem" style={styles.row}>
      <Text style={styles.date}>{formatDate(toll.created_date)}</Text>
      <View style={styles.amounts}>
        <Text style={styles.amount}>{formatAmount(amount)}</Text>
        {hasSecondCurrency && <Text style={styles.second}>{formateAmountByCurrencyExchageRate(amount)}</Text>}
      </View>
    </View>
  )
}

/** The tolls of a running job. */
export function ViewTolls({ route }: { route: { params: RouteParams['ViewTolls'] } }) {
  useEffect(
    () =>
      handleAndroidBackButton(() => {
        NavigationService.goBack()
        return true
      }),
    [],
  )
  return (
    <MainContainer header={backHeader(Strings.ViewTollsHeaderTitle)}>
      <WhenLoaded loaded={useTolls(route.params)}>
        {tolls =>
          tolls.length === 0 ? (
            <EmptyNotice message={Strings.Error_4001} />
          ) : (
            <ScrollContainer tabIndex={0}>
              <View role="list" aria-label={Strings.ViewTollsHeaderTitle}>
                {tolls.map((toll, index) => (
                  // biome-ignore lint/suspicious/noArrayIndexKey: a toll has no id
                  <Toll key={index} {...toll} />
                ))}
              </View>
            </ScrollContainer>
          )
        }
      </WhenLoaded>
    </MainContainer>
  )
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    minHeight: SizeScale.size56,
    paddingHorizontal: SizeScale.size16,
    paddingVertical: SizeScale.size8,
    gap: SizeScale.size16,
    borderBottomWidth: 1,
    borderColor: Colors.BlackColor200,
  },
  date: {
    flexShrink: 1,
    ...textStyle('regular', 16, Colors.BlackColor700),
  },
  amounts: { alignItems: 'flex-end' },
  amount: { color: Colors.Defaultblack, fontFamily: Fonts.name.semibold, fontSize: Fonts.size._18px },
  second: { color: Colors.BlackColor700, fontFamily: Fonts.name.regular, fontSize: Fonts.size._14px },
})
