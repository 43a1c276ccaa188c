/*
 * Lays out the home of an online driver: the panel of the selected service, with a header of two
 * round buttons and the service chip over it. Data comes in through props and choices go back
 * through callbacks; whether the chooser is open is state of the view itself. Pressing the chip
 * opens the chooser, and a choice there closes it and reports the service to the owner. A lost
 * link covers panel, header and chooser, and a retry appears.
 */
import { type ReactNode, useEffect, useState } from 'react'
import {
  Image,
  type ImageSourcePropType,
  type ImageStyle,
  Pressable,
  ScrollView,
  StatusBar,
  type StyleProp,
  StyleSheet,
  View,
  type ViewStyle,
} from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { touchable } from '#/config/look/sizes'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { DriverService } from '#/core/records/driver'
import { Strings } from '#/strings/Strings'
import { Clickable } from '#/ui/buttons/Clickable'
import { LinkLost } from '#/ui/LinkLost'
import { mirrored } from '#/ui/mirrored'
import { isCalm, movesOnce, play } from '#/ui/motion'
import { Covered } from '#/ui/screen/Covered'
import { MainContainer } from '#/ui/screen/MainContainer'
import { ServiceChip } from './ServiceChip'
import { ServiceTabIcon } from './ServiceTabIcon'
import { SilenceHint } from './SilenceHint'
import type { SelectedService } from './useOnlineHome'

type Props = {
  navigation: { openDrawer(): void }
  /** The services for which the driver is online or has bookings. */
  enabledServices: DriverService[]
  /** `undefined` if the driver is online without any service. He is then taken offline at once. */
  selectedService: SelectedService | undefined
  /**
   * Drawn before the header and the chooser, so both lie over it. It is falsy when no service is
   * selected, which leaves the space empty.
   */
  selectedView: ReactNode
  isLinkLost: boolean
  /** A notice has brought the driver here from his running job. A button back to the job then replaces the menu. */
  isAboveJob: boolean
  onSelectService: (service: number) => void
  onClickOffline: () => void
  onRetry: () => void
}

type RoundButtonProps = {
  label: string
  icon: ImageSourcePropType
  iconStyle?: StyleProp<ImageStyle>
  onPress: () => void
}

/** Milliseconds. */
const PULSE_EVERY = 4000

/** A ring that spreads and fades, again and again. */
function Halo() {
  // The number is never shown. It is the key of the ring, and a new key makes React drop the old
  // view and mount a fresh one, which plays the animation from its start. With a pulse every 4000
  // ms and an animation of 1 s, the ring moves for one second and rests for three.
  const [pulse, setPulse] = useState(0)
  useEffect(() => {
    const timer = setInterval(() => setPulse(last => last + 1), PULSE_EVERY)
    return () => clearInterval(timer)
  }, [])
  // The animation is started again each time. An endless one would keep the phone drawing in its pauses, too, and this
  // screen is open all day.
  return <View key={pulse} style={[styles.halo, !isCalm && styles.pulsing]} />
}

/**
 * The halo lies between two discs of the same size. The inner one is drawn later and keeps the
 * ring off the icon, so the ring is seen where it grows past the edge, up to 1.5 times its size.
 */
const RoundButton = ({ label, icon, iconStyle, onPress }: RoundButtonProps) => (
  <Clickable aria-label={label} style={styles.round} onPress={onPress}>
    <View ref={movesOnce} style={[styles.disc, styles.arriving]}>
      <Halo />
      <View style={styles.disc}>
        <Image source={icon} style={[styles.icon, iconStyle]} />
      </View>
    </View>
  </Clickable>
)

/** The driver's services, from which he chooses one. */
function Chooser({ id, services, onClose, onSelected }: ChooserProps) {
  // The veil has to come before the white box: later siblings lie on top, and a veil above the box
  // would take the taps meant for the services.
  return (
    <>
      {/* Without it the chooser and the panel beneath would look like one screen, with half of a text between them. */}
      <Pressable aria-hidden tabIndex={-1} style={styles.veil} onPress={onClose} />
      <View style={[styles.chooser, styles.opening]}>
        <Clickable aria-expanded style={[styles.chip, styles.open]} onPress={onClose}>
          <ServiceChip id={id} services={services} />
        </Clickable>
        <ScrollView horizontal contentContainerStyle={styles.tabs}>
          {services.map(service => (
            <ServiceTabIcon key={service.service_type_id} item={service} onSelected={onSelected} />
          ))}
        </ScrollView>
      </View>
    </>
  )
}

type ChooserProps = {
  id: number
  services: DriverService[]
  onClose: () => void
  onSelected: (service: number) => void
}

export function OnlineHomeView({
  navigation,
  enabledServices,
  selectedService,
  selectedView,
  ...props
}: Props) {
  const [isChoosing, setIsChoosing] = useState(false)

  function onSelected(service: number): void {
    setIsChoosing(false)
    props.onSelectService(service)
  }

  // SilenceHint and LinkLost stand outside the outer Covered, so a lost link does not cover the
  // retry as well. The inner Covered concerns just the header while the chooser is open. Without a
  // selected service there is neither chip nor chooser, but the offline button remains. The chip
  // gets the services from two upwards, as a single dot would tell nothing.
  return (
    <MainContainer isWide>
      <StatusBar translucent backgroundColor="transparent" barStyle="dark-content" />
      <Covered isCovered={props.isLinkLost} style={styles.fill}>
        {selectedView}
        <Covered isCovered={isChoosing} style={styles.header}>
          {props.isAboveJob ? (
            <RoundButton
              label="Back"
              icon={Images.ic_BackWhiteIcon}
              iconStyle={[{ tintColor: Colors.BlackColor900 }, mirrored()]}
              onPress={NavigationService.goBack}
            />
          ) : (
            <RoundButton
              label="Menu"
              icon={Images.ic_MenuBlackIcon}
              onPress={() => navigation.openDrawer()}
            />
          )}
          {selectedService && (
            <Clickable aria-expanded={false} style={styles.chip} onPress={() => setIsChoosing(true)}>
              <View ref={movesOnce} style={styles.arriving}>
                <ServiceChip
                  id={selectedService.id}
                  services={enabledServices.length > 1 ? enabledServices : []}
                />
              </View>
            </Clickable>
          )}
          <RoundButton
            label={Strings.Offline}
            icon={Images.ic_LogoutIcon}
            iconStyle={{ tintColor: Colors.RedColor700 }}
            onPress={props.onClickOffline}
          />
        </Covered>
        {selectedService && isChoosing && (
          <Chooser
            id={selectedService.id}
            services={enabledServices}
            onClose={() => setIsChoosing(false)}
            onSelected={onSelected}
          />
        )}
      </Covered>
      <SilenceHint />
      {props.isLinkLost && <LinkLost onRetry={props.onRetry} />}
    </MainContainer>
  )
}

const growing = (milliseconds: number) =>
  play(milliseconds, { opacity: 0, transform: 'scale(0.3)' }, { opacity: 1, transform: 'none' })

/**
 * The status bar is translucent, so the content starts beneath it and must move down by its
 * height. currentHeight is Android's alone; elsewhere 0 is used. With a height of 24 the header
 * starts at 24 + size20, and the chooser at 24 with size20 of padding, which puts the open chip
 * level with the closed one.
 */
const top = StatusBar.currentHeight ?? 0

/**
 * In the header, box-none lets touches between the buttons reach the panel below. The opacity 0 in
 * pulsing applies once the keyframes have ended; without it the ring would reappear until the next
 * pulse. In tabs, min-content stops the row from shrinking below its content, so that many
 * services scroll instead of being squeezed.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  header: {
    position: 'absolute',
    top: top + SizeScale.size20,
    start: SizeScale.size16,
    end: SizeScale.size16,
    flexDirection: 'row',
    justifyContent: 'space-between',
    pointerEvents: 'box-none',
  },
  round: { width: touchable(50), height: touchable(50) },
  disc: {
    width: touchable(50),
    height: touchable(50),
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: Colors.BlackColor400,
    borderRadius: SizeScale.size32,
    backgroundColor: Colors.Defaultwhite,
  },
  halo: {
    position: 'absolute',
    inset: 0,
    borderRadius: SizeScale.size32,
    backgroundColor: Colors.Whitetransparent70,
  },
  pulsing: {
    opacity: 0,
    animationDuration: '1s',
    animationKeyframes: {
      from: { opacity: 1, transform: 'none' },
      to: { opacity: 0, transform: 'scale(1.5)' },
    },
  } as ViewStyle,
  arriving: growing(1000),
  opening: growing(300),
  icon: { width: 24, height: 24 },
  chip: { maxWidth: '60%' },
  open: { alignSelf: 'center' },
  veil: { position: 'absolute', inset: 0, backgroundColor: Colors.Blacktransparent50 },
  chooser: {
    position: 'absolute',
    top,
    start: 0,
    end: 0,
    gap: SizeScale.size8,
    paddingTop: SizeScale.size20,
    paddingBottom: SizeScale.size12,
    borderBottomStartRadius: SizeScale.size24,
    borderBottomEndRadius: SizeScale.size24,
    backgroundColor: Colors.Defaultwhite,
  },
  tabs: {
    flex: 1,
    minWidth: 'min-content' as ViewStyle['minWidth'],
    justifyContent: 'center',
    gap: SizeScale.size8,
    paddingHorizontal: SizeScale.size16,
  },
})
