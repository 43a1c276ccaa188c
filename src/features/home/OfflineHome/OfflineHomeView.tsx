/*
 * Draws the home of a driver who is not online: a greeting, the services he can pick, and a footer
 * with the button that takes him online. The list, the selection and the flags come in as props,
 * and taps go back out through the callbacks. Just the open state of the online tip is kept here,
 * while the two walkthrough flags live in the session of the store. Closing the first card's tip
 * leads to onNextStep, which unlocks the cards and opens the second tip, on the button.
 */
import { useState } from 'react'
import { StatusBar, StyleSheet, Text, View } from 'react-native'
import { useSelector } from 'react-redux'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { NavigationService } from '#/core/navigation/NavigationService'
import { type State, setSessionField, store } from '#/core/store/store'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { Clickable } from '#/ui/buttons/Clickable'
import { ImageButton } from '#/ui/buttons/ImageButton'
import { Tooltip } from '#/ui/dialogs/Tooltip'
import { MyNetworkImage } from '#/ui/MyNetworkImage'
import { LoadFailed } from '#/ui/screen/LoadFailed'
import { MainContainer } from '#/ui/screen/MainContainer'
import { NoDataView } from '#/ui/screen/NoDataView'
import { ProgressView } from '#/ui/screen/ProgressView'
import { ScrollContainer } from '#/ui/screen/ScrollContainer'
import { useIsTurned } from '#/ui/screen/useIsTurned'
import { textStyle } from '#/ui/textStyle'
import type { OfferedService } from './OfferedService'
import { ServiceCard } from './ServiceCard'
import type { ServiceEligibilityError } from './ServiceEligibilityError'
import type { HomeNavigation } from './useOfflineHome'

type Props = {
  /**
   * A service's position in this list is both the key of its card and the index handed to
   * checkForError. If the order changed between two renders, an unfolded error list would pass to
   * another service.
   */
  arrHomeList: OfferedService[]
  /** The chosen services with which the driver can go online. */
  selectedServices: OfferedService[]
  /**
   * Puts the progress view in place of the whole list, whereas `refreshing` leaves the cards
   * standing.
   */
  loading: boolean
  refreshing: boolean
  hasLoadFailed: boolean
  /**
   * Blocks the button even when the driver has work in hand.
   */
  forceDisableOnline: boolean
  /** Whether the driver has work in hand. Its service may be switched off by now, and then he has nothing to choose. */
  hasWork: boolean
  username: string
  userImage: string
  onRefresh: () => void
  /**
   * `wasSelected` is the state before the tap, so true means that the driver wants to drop the
   * service.
   */
  checkForError: (code: number, index: number, wasSelected: boolean) => void
  /**
   * The error does not name its service, so `code` brings the service_type_id of the card along.
   */
  onClickedSubscriptionRecharge: (error: ServiceEligibilityError, code: number) => void
  onClickedOnline: (services: OfferedService[]) => void
  navigation: Pick<HomeNavigation, 'openDrawer'>
}

/**
 * The name is joined straight to the text, so a space between them has to be part of
 * Strings.WelcomeDriver.
 */
const Welcome = ({ username, userImage }: Pick<Props, 'username' | 'userImage'>) => (
  <Clickable style={styles.welcome} onPress={() => NavigationService.push('PersonalInfo')}>
    <MyNetworkImage source={{ uri: userImage }} style={styles.photo} />
    <View style={styles.fill}>
      <Text role="heading" style={styles.title}>
        {Strings.WelcomeDriver + username}
      </Text>
      <Text style={styles.caption}>{Strings.PleaseSelectService}</Text>
    </View>
  </Clickable>
)

function Services({ onNextStep, ...props }: Props & { onNextStep: () => void }) {
  const session = useSelector((state: State) => state.session)
  if (props.loading) return <ProgressView />
  // An empty list after a failed load says nothing about the driver's services, so that case
  // passes on to the retry below.
  if (props.arrHomeList.length === 0 && !props.hasLoadFailed)
    return <NoDataView message={Strings.no_services_msg} />
  // The callbacks are bound to the item of this render, so checkForError hears the selection that
  // the driver saw when he tapped.
  const cards = props.arrHomeList.map((item, index) => (
    <ServiceCard
      // biome-ignore lint/suspicious/noArrayIndexKey: a card stays unfolded while its service is loaded anew
      key={index}
      item={item}
      index={index}
      session={session}
      onNextStep={onNextStep}
      onSelected={() => props.checkForError(item.service_type_id, index, item.isSelected)}
      onButtonSelected={error => props.onClickedSubscriptionRecharge(error, item.service_type_id)}
    />
  ))
  // A fragment, not a View, so that the cards stay direct children of the container whose `gap`
  // spaces them. After a failed load the retry stands above any cards that are still there.
  return (
    <>
      {props.hasLoadFailed && <LoadFailed onRetry={props.onRefresh} />}
      {cards}
    </>
  )
}

export function OfflineHomeView(props: Props) {
  const { arrHomeList, selectedServices, loading, refreshing, forceDisableOnline, navigation } = props
  // Both are read through the selector, so the dispatches below draw this view anew, and the cards
  // get their new session from Services in the same way.
  const { walkthrough_homeSelection, walkthrough_online } = useSelector((state: State) => state.session)
  const [showOnlineTip, setShowOnlineTip] = useState(false)
  const isTurned = useIsTurned()
  const welcome = <Welcome {...props} />

  // Work in hand stands in for a selection: with hasWork true and no service selected, the button
  // can be pressed, and onClickedOnline gets an empty list. With one service selected and another
  // card still loading, it stays disabled until that check has ended.
  const canGoOnline =
    !(loading || refreshing || forceDisableOnline) &&
    (props.hasWork || selectedServices.length > 0) &&
    // The service that the driver has just chosen is still being checked. Going online now would leave it out.
    !arrHomeList.some(({ isLoading }) => isLoading) &&
    // The first tip is about to open, and would cover the button as the driver presses it.
    walkthrough_homeSelection

  // Runs when the first card's tip closes, or as soon as that card mounts if the edition shows no
  // such tip. The session flag unlocks the cards, and the local state opens the online tip unless
  // walkthrough_online is already set.
  function onNextStep(): void {
    setShowOnlineTip(true)
    store.dispatch(setSessionField('walkthrough_homeSelection', true))
  }
  // Either change hides the tip, but the session flag is the one that outlives this view.
  function onOnlineTipClosed(): void {
    setShowOnlineTip(false)
    store.dispatch(setSessionField('walkthrough_online', true))
  }

  return (
    <MainContainer isWide={isTurned}>
      <StatusBar translucent backgroundColor="transparent" barStyle="dark-content" />
      {/* On a phone held sideways the services take the whole height, beside everything else. */}
      <View style={[styles.fill, isTurned && styles.turned]}>
        <View style={isTurned && styles.fill}>
          <ImageButton
            aria-label="Menu"
            source={Images.ic_MenuBlackIcon}
            containerStyle={styles.menu}
            onPress={navigation.openDrawer}
          />
          {isTurned && welcome}
        </View>
        <ScrollContainer refreshing={refreshing} onRefresh={props.onRefresh}>
          {!isTurned && welcome}
          <View style={[styles.services, isTurned && styles.fromTop]}>
            <Services {...props} onNextStep={onNextStep} />
          </View>
        </ScrollContainer>
      </View>
      <View style={[styles.footer, isTurned && styles.docked]}>
        <Tooltip
          text={Strings.goOnlineToolTipMsg}
          visible={showOnlineTip && !walkthrough_online}
          onClose={onOnlineTipClosed}
        >
          <Button
            title={Strings.GoOnline}
            disabled={!canGoOnline}
            onPress={() => props.onClickedOnline(selectedServices)}
          />
        </Tooltip>
      </View>
    </MainContainer>
  )
}

/**
 * The status bar is translucent, so the content begins beneath it and the menu needs the margin;
 * currentHeight exists on Android alone, hence the fallback to 0. `docked` takes the footer out of
 * the flow and puts it at the bottom of the start half, under the menu and the greeting, so that
 * it takes no height from the services.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  turned: { flexDirection: 'row' },
  menu: {
    alignSelf: 'flex-start',
    marginTop: StatusBar.currentHeight ?? 0,
    padding: SizeScale.size16,
  },
  welcome: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: SizeScale.size16,
    paddingHorizontal: SizeScale.size16,
    paddingBottom: SizeScale.size24,
  },
  photo: { width: SizeScale.size64, height: SizeScale.size64, borderRadius: SizeScale.size32 },
  title: textStyle('bold', 22),
  caption: { ...textStyle('regular', 16, Colors.BlackColor600), marginTop: SizeScale.size4 },
  services: {
    flexGrow: 1,
    gap: SizeScale.size16,
    paddingHorizontal: SizeScale.size16,
    paddingBottom: SizeScale.size16,
  },
  fromTop: { paddingTop: SizeScale.size16 },
  footer: { padding: SizeScale.size16, borderTopWidth: 1, borderTopColor: Colors.BlackColor200 },
  docked: { position: 'absolute', bottom: 0, start: 0, width: '50%', borderTopWidth: 0 },
})
