import { type ReactNode, useState } from 'react'
import { Image, StyleSheet, Text, View } from 'react-native'
import type { Id } from '#/base/ids'
import { isWallet } from '#/config/codes/paymentCodes'
import type { Numeric } from '#/config/codes/TripPricing'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import type { RequestedPlace } from '#/core/records/job'
import type { JobName } from '#/core/store/jobNames'
import { openNavigationOptions } from '#/jobs/OnTrip/jobDialogs'
import { PickupMap } from '#/jobs/RequestPopup/PickupMap'
import { numberOf } from '#/live/notifications/notices'
import { getPaymentModeText, getTripStatus, jobNumber } from '#/rules/tripTexts'
import { Strings } from '#/strings/Strings'
import { Clickable } from '#/ui/buttons/Clickable'
import { alignEnd, textStyle } from '#/ui/textStyle'

// The parts from which each service builds the card of a listed job.

/** With `onPress` the whole card is a button with this label. */
export function JobCard({
  label,
  onPress,
  children,
}: {
  label?: string
  onPress?: () => void
  children: ReactNode
}) {
  if (!onPress)
    return (
      <View role="article" aria-label={label} style={styles.card}>
        {children}
      </View>
    )
  return (
    <Clickable aria-label={label} style={styles.card} onPress={onPress}>
      {children}
    </Clickable>
  )
}

/** Short texts that mark a job, and at the end of the line its status. Empty badges are left out. */
export const Badges = ({
  badges,
  status,
}: {
  badges: readonly (string | false | undefined)[]
  status: Numeric | undefined
}) => (
  <View style={styles.line}>
    <View style={styles.badges}>
      {badges.map(
        text =>
          !!text && (
            <Text key={text} style={styles.badge}>
              {text}
            </Text>
          ),
      )}
    </View>
    <Text style={[styles.badge, styles.status]}>{getTripStatus(Number(status))}</Text>
  </View>
)

/** A value with its label beneath it. Several stand side by side in `Tiles`. */
export const Tile = ({
  value,
  label,
  children,
}: {
  value: Id | undefined
  label?: string
  children?: ReactNode
}) => (
  <View style={styles.tile}>
    <View style={styles.tileLine}>
      <Text style={styles.tileValue}>{value}</Text>
      {children}
    </View>
    {!!label && <Text style={styles.tileLabel}>{label}</Text>}
  </View>
)

export const Tiles = ({ children }: { children: ReactNode }) => <View style={styles.tiles}>{children}</View>

/** A fact in one line: its label, and at the end its value. */
export const Fact = ({ label, value, children }: { label: string; value?: Id; children?: ReactNode }) => (
  <View style={styles.line}>
    <Text style={styles.label}>{label}</Text>
    {value != null && <Text style={styles.value}>{value}</Text>}
    {children}
  </View>
)

/** Follows the way of payment, if a wallet pays a part. */
export const PlusWallet = ({ walletId }: { walletId: Id | undefined }) =>
  isWallet(walletId) && (
    <>
      <Text style={styles.value}>+</Text>
      <Image source={Images.ic_SideWalletIcon} aria-label={Strings.Wallet} style={styles.wallet} />
    </>
  )

type Payment = { label: string; payment_mode?: Numeric; wallet_id?: Id; trip_number?: Id }

/** How a trip is paid, and its number. */
export const PaymentFact = ({ label, payment_mode, wallet_id, trip_number }: Payment) => (
  <Fact label={label} value={getPaymentModeText(Number(payment_mode))}>
    <PlusWallet walletId={wallet_id} />
    <Text style={styles.value}>•</Text>
    <Text style={styles.value}>{jobNumber(trip_number)}</Text>
  </Fact>
)

/** The job's addresses, with buttons that show its pickup on a map instead and open a navigation application. */
export function JobPlaces({ pickup, children }: { pickup: RequestedPlace; children: ReactNode }) {
  const [showMap, setShowMap] = useState(false)
  const navigate = () =>
    openNavigationOptions({
      latitude: pickup.latitude ?? undefined,
      longitude: pickup.longitude ?? undefined,
    })
  return (
    <View style={styles.places}>
      <View style={showMap ? styles.map : styles.fill}>
        {showMap ? <PickupMap pickup={pickup} /> : children}
      </View>
      <View style={styles.tools}>
        <Clickable
          role="switch"
          aria-label="Map"
          aria-checked={showMap}
          onDoublePressDelay={300}
          style={styles.tool}
          onPress={() => setShowMap(!showMap)}
        >
          <Image source={Images.ic_pick_up_marker} style={styles.toolIcon} />
        </Clickable>
        <Clickable aria-label="Navigation" style={styles.tool} onPress={navigate}>
          <Image source={Images.ic_LocationBlackIcon} style={styles.toolIcon} />
        </Clickable>
      </View>
    </View>
  )
}

/** One of the driver's own jobs whose record has not come. Its details are left out, because they might be wrong. */
export function NumberCard({ onPress, ...job }: JobName & { status?: Numeric; onPress: () => void }) {
  const number = jobNumber(numberOf(job))
  return (
    <JobCard label={number} onPress={onPress}>
      <Badges badges={[number]} status={job.status} />
    </JobCard>
  )
}

const styles = StyleSheet.create({
  card: {
    gap: SizeScale.size12,
    padding: SizeScale.size16,
    borderRadius: SizeScale.size12,
    backgroundColor: Colors.Defaultwhite,
    boxShadow: '0 1px 4px rgba(0, 0, 0, 0.2)',
  },
  line: { flexDirection: 'row', alignItems: 'center', gap: SizeScale.size4 },
  badges: { flex: 1, flexDirection: 'row', flexWrap: 'wrap', gap: SizeScale.size8 },
  badge: {
    ...textStyle('medium', 14),
    paddingHorizontal: SizeScale.size8,
    paddingVertical: SizeScale.size4,
    borderRadius: SizeScale.size8,
    backgroundColor: Colors.BlackColor200,
  },
  status: { color: Colors.Defaultwhite, backgroundColor: Colors.PrimaryColor700 },
  // A tile that has no room beside the others moves to the next line. Otherwise its words would break.
  tiles: { flexDirection: 'row', flexWrap: 'wrap', gap: SizeScale.size8 },
  tile: { flexGrow: 1, flexShrink: 1, alignItems: 'center', gap: 2 },
  tileLine: { maxWidth: '100%', flexDirection: 'row', alignItems: 'center' },
  tileValue: { ...textStyle('semibold', 16), flexShrink: 1, textAlign: 'center' },
  tileLabel: { ...textStyle('regular', 13, Colors.BlackColor700), textAlign: 'center' },
  label: { ...textStyle('regular', 16, Colors.BlackColor700), flexGrow: 1, flexShrink: 1 },
  value: { ...textStyle('semibold', 16), ...alignEnd, flexShrink: 1 },
  wallet: { width: 20, height: 20, tintColor: Colors.BlackColor900 },
  places: { flexDirection: 'row', gap: SizeScale.size4 },
  fill: { flex: 1 },
  map: { flex: 1, height: 200, overflow: 'hidden', borderRadius: SizeScale.size8 },
  tools: { gap: SizeScale.size8 },
  tool: {
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: Colors.BlackColor400,
    borderRadius: 22,
  },
  toolIcon: { width: 24, height: 24 },
})
