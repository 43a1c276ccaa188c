/*
 * Draws the home around one map: the areas of the layers switched on lie inside it, while buttons,
 * layer control and bars lie over it, and the figures sit below. The data and callbacks of the
 * driver's map come from useTaxiHome through the props; the bars read the session themselves. The
 * one piece of state kept here says whether the figures are open. A tap on the map closes the list
 * of layers, and does nothing while that list is closed.
 */
import { useState } from 'react'
import { StatusBar, StyleSheet, View } from 'react-native'
import { useSelector } from 'react-redux'
import { TRIP_TYPE_NORMAL } from '#/config/codes/Constants'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { State } from '#/core/store/store'
import { listedJobs } from '#/live/inHand/listedJobs'
import { openOwnList } from '#/live/inHand/ownLists'
import { Strings } from '#/strings/Strings'
import { MapButton } from '#/ui/buttons/MapButton'
import { DriverMap } from '#/ui/MyMap/DriverMap'
import { motion, movesOnce } from '#/ui/motion'
import { ActiveIncentiveBanner } from './ActiveIncentiveBanner'
import { removeSetDestination } from './destination'
import { FiguresPanel } from './FiguresPanel'
import { HomeBar } from './HomeBar'
import { LayerControl } from './LayerControl'
import { MapAreas } from './MapAreas'
import { StartButtons } from './StartButtons'
import type { useTaxiHome } from './useTaxiHome'

/**
 * Derived from the hook, so a field added to what useTaxiHome returns reaches this view without a
 * second declaration.
 */
type Props = ReturnType<typeof useTaxiHome>

/**
 * The bars that name the driver's queue and his destination. They lie over the map, so no button moves when they come
 * and go.
 */
function Bars() {
  // Each selector yields a plain value instead of the session, so the bars render again only when
  // that value changes.
  const isInQueue = useSelector(({ session }: State) => session.is_in_queue)
  // The company's switch and a kept destination must both be there. Before the settings arrive the
  // switch is undefined, which is not 'Y', so the bar stays away.
  const hasDestination = useSelector(
    ({ session }: State) =>
      session.company_config?.module_config.set_destination_enabled === 'Y' && !!session.set_destination,
  )
  return (
    <View style={styles.bars}>
      {isInQueue && (
        <HomeBar
          text={Strings.you_are_in_queue}
          action={Strings.view_more}
          onPress={() => NavigationService.push('Queue')}
        />
      )}
      {hasDestination && (
        <HomeBar
          text={Strings.setDestinationHome}
          action={Strings.removeDestination}
          onPress={() => NavigationService.push('SetDestination')}
          onAction={removeSetDestination}
        />
      )}
    </View>
  )
}

/** Opens the driver's own bookings if he has any, otherwise those that he could take. */
function openBookings(): void {
  // The jobs are read at the moment of the press, so a booking that came in after the last render
  // counts too. One of the normal type is enough.
  if (listedJobs().some(({ type }) => type === TRIP_TYPE_NORMAL)) openOwnList(TRIP_TYPE_NORMAL)
  else NavigationService.push('ScheduleMain')
}

/**
 * What is not named here is gathered in layerControl and handed on whole to LayerControl. Naming
 * layers, showLayers or toggleLayers in this list would take them out of that rest, so they are
 * read from it below instead.
 */
export function TaxiHomeMapView({ figures, surgeAreas, zoom, onMapRef, ...layerControl }: Props) {
  // Starts open. Only editions with customTaxiHome draw the button that changes this, so in the
  // others the figures stay in view.
  const [isPanelOpen, setIsPanelOpen] = useState(true)
  const { layers, showLayers, toggleLayers } = layerControl
  return (
    <View style={styles.fill}>
      <View ref={movesOnce} style={[styles.fill, motion.rise]}>
        <DriverMap zoom={zoom} onRef={onMapRef} onPress={showLayers ? toggleLayers : undefined}>
          <MapAreas layers={layers} surgeAreas={surgeAreas} />
        </DriverMap>
        <StartButtons />
        <MapButton
          label={Strings.ScheduleMainHeaderTitle}
          icon={Images.ic_side_menu_my_schedule_ride}
          style={styles.scheduled}
          onPress={openBookings}
        />
        <LayerControl {...layerControl} />
        {EditionConfig.customTaxiHome && (
          <MapButton
            label={Strings.SummaryHeaderTitle}
            aria-expanded={isPanelOpen}
            icon={isPanelOpen ? Images.ic_DownBlackArrowIcon : Images.ic_UpBlackArrowIcon}
            style={styles.panelToggle}
            checkInternet
            onPress={() => setIsPanelOpen(!isPanelOpen)}
          />
        )}
        <Bars />
      </View>
      <ActiveIncentiveBanner service_type={TRIP_TYPE_NORMAL} />
      {isPanelOpen && <FiguresPanel {...figures} />}
    </View>
  )
}

/**
 * StatusBar.currentHeight has a value only on Android; elsewhere 0 takes its place. The bars start
 * below it and three further sizes, so a status bar of 24 pushes them down by 24. Using start and
 * end instead of left and right mirrors the places in right-to-left languages.
 */
const styles = StyleSheet.create({
  fill: { flex: 1, overflow: 'hidden' },
  // Below the buttons that the home puts at the top of its map.
  bars: {
    position: 'absolute',
    top: (StatusBar.currentHeight ?? 0) + SizeScale.size20 + SizeScale.size50 + SizeScale.size12,
    start: 0,
    end: 0,
  },
  scheduled: { end: 16, bottom: 16 },
  // Beside the corner, where the button is that centres the map on the driver.
  panelToggle: { start: 88, bottom: 16 },
})
