/*
 * Shows one incentive program, which comes with the route, and loads the driver's targets for it
 * by `_id`. The program's texts and the figures at the top stand outside `WhenLoaded`, so they are
 * there before the targets arrive. Each loaded target becomes a block with its bonus and one line
 * per entry of `criteria`.
 */
import { useCallback } from 'react'
import { Image, ScrollView, StyleSheet, Text, View } from 'react-native'
import { isOn } from '#/config/codes/isOn'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { RouteParams } from '#/core/navigation/RouteParams'
import type { IncentiveTarget } from '#/core/records/promotions'
import { headerWith } from '#/features/earnings/promotions'
import { IncentiveApi } from '#/net/clients/IncentiveApi'
import { Strings } from '#/strings/Strings'
import { MainContainer } from '#/ui/screen/MainContainer'
import { type Load, useLoaded } from '#/ui/screen/useLoaded'
import { WarpperComponent } from '#/ui/screen/WarpperComponent'
import { WhenLoaded } from '#/ui/screen/WhenLoaded'
import { textStyle } from '#/ui/textStyle'
import { Bonus, DriverFigures, ProgramTexts } from './incentiveParts'

/**
 * Each first entry names three fields of a target: alone it is the mark for reached or not, with
 * `achived_` the driver's figure, and with `target_` the goal. For `rejection_ratio`, figures of 5
 * and 10 are written as "5% / 10%". The prefixes must match the record's spelling. The second
 * entry is a key of `Strings`, looked up when the row is drawn.
 */
const criteria = [
  ['rejection_ratio', 'rejection', '%'],
  ['cancellation_ratio', 'CancellationTitle', '%'],
  ['completed_rides', 'Completed', ''],
] as const

/**
 * The index can be the key because these rows hold no state of their own.
 */
const targetRow = (target: IncentiveTarget, index: number) => (
  <View key={index} role="article" aria-label={target.title} style={styles.target}>
    <Bonus title={target.title} amount={target.rewared_amount} />
    <View style={styles.rule} />
    {criteria.map(([criterion, label, unit]) => (
      <View key={criterion} style={styles.criterion}>
        <Image
          source={isOn(target[criterion]) ? Images.ic_CheckMarkBlueIcon : Images.ic_SideHistoryicon}
          aria-label={isOn(target[criterion]) ? Strings.achieved : Strings.onGoing}
          style={styles.mark}
        />
        <Text style={styles.label}>{Strings[label]}</Text>
        <Text style={styles.figure}>
          {`${target[`achived_${criterion}`] ?? 0}${unit} / `}
          <Text style={styles.goal}>{`${target[`target_${criterion}`] ?? 0}${unit}`}</Text>
        </Text>
      </View>
    ))}
  </View>
)

function IncentiveDetailsUI({ route }: { route: { params: RouteParams['IncentiveDetailsScreen'] } }) {
  const { incentiveProgram } = route.params
  const { _id, incentive_terms } = incentiveProgram
  // A reply without targets counts as an empty list, not as a failure. The callback depends on
  // `_id` alone, so drawing the screen again does not make a new load function.
  const targets = useLoaded(
    useCallback<Load<IncentiveTarget[]>>(
      (onSuccess, onError) =>
        IncentiveApi.getActiveIncentiveDetails(
          _id,
          reply => onSuccess(reply?.achived_targets ?? []),
          onError,
        ),
      [_id],
    ),
  )
  // The figures at the top are taken from the first target only. Until it is loaded, or if there
  // is none, they are undefined and `DriverFigures` writes zeros.
  const [first] = targets.data ?? []
  const header = headerWith(Strings.incentives, {
    image: Images.ic_InfoBlueIcon,
    imageStyle: styles.turned,
    label: Strings.TermsandconditionsApplied,
    // The terms come with the program in the route, so this link does not wait for the targets.
    onPress: () =>
      NavigationService.navigate('PromoWebView', { title: Strings.incentives, source: incentive_terms }),
  })
  return (
    <MainContainer header={header}>
      <DriverFigures
        isOnBrand
        rejection={first?.achived_rejection_ratio}
        cancellation={first?.achived_cancellation_ratio}
        completed={first?.achived_completed_rides}
      />
      <View style={styles.program}>
        <ProgramTexts program={incentiveProgram} />
      </View>
      <WhenLoaded loaded={targets}>{list => <ScrollView>{list.map(targetRow)}</ScrollView>}</WhenLoaded>
    </MainContainer>
  )
}

/** How far the driver is with each target of a program. */
export const IncentiveDetailsScreen = WarpperComponent(IncentiveDetailsUI)

/**
 * `figure` is written from left to right even in a right-to-left language, which keeps the
 * driver's figure before the goal.
 */
const styles = StyleSheet.create({
  turned: { transform: [{ rotate: '180deg' }] },
  program: { padding: SizeScale.size16, backgroundColor: Colors.BlackColor50 },
  target: {
    gap: SizeScale.size12,
    padding: SizeScale.size16,
    borderBottomWidth: SizeScale.size8,
    borderColor: Colors.BlackColor50,
  },
  rule: { height: SizeScale.size1, backgroundColor: Colors.BlackColor200 },
  criterion: { flexDirection: 'row', alignItems: 'center', gap: SizeScale.size8 },
  mark: { width: 20, height: 20, tintColor: Colors.SecondaryColor700 },
  label: { ...textStyle('regular', 15), flex: 1 },
  figure: { ...textStyle('semibold', 15), writingDirection: 'ltr' },
  goal: { color: Colors.BlackColor600 },
})
