/*
 * Shows one service as a card that can be ticked, with its errors and the progress of its check.
 * The card holds no selection of its own: `item` says whether the service is selected, loading or
 * in error, and a tap just calls onSelected. Local state covers the tip and the unfolding of the
 * errors. Until walkthrough_homeSelection is set the card is locked, so the owner has to set that
 * flag in onNextStep, or no service can be picked.
 */
import { useEffect, useEffectEvent, useState } from 'react'
import { Image, Pressable, StyleSheet, Text, View } from 'react-native'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { wp } from '#/config/look/sizes'
import type { SessionRecord } from '#/core/store/SessionRecord'
import { getServiceTypeNameAndImage } from '#/rules/tripTexts'
import { Strings } from '#/strings/Strings'
import { Clickable } from '#/ui/buttons/Clickable'
import { Tooltip } from '#/ui/dialogs/Tooltip'
import { ProgressLine } from '#/ui/ProgressLine'
import { textStyle } from '#/ui/textStyle'
import type { OfferedService } from './OfferedService'
import type { ServiceEligibilityError } from './ServiceEligibilityError'
import { ServiceErrorRow } from './ServiceErrorRow'

type Props = {
  item: OfferedService
  /**
   * The card at 0 is the one that carries the tip.
   */
  index: number
  session: SessionRecord
  /** Called once the first card has been explained. */
  onNextStep: () => void
  /**
   * Called for picking and dropping alike; the owner has to know which of the two it is.
   */
  onSelected: () => void
  /** Called when the driver presses the button of an error. */
  onButtonSelected: (error: ServiceEligibilityError) => void
}

/** In milliseconds. The list needs this long to come to rest. */
const TOOLTIP_DELAY = 300

/** Explains the first card to a driver who has never seen one. */
function useSelectionTip({ index, session, onNextStep }: Props) {
  const [isVisible, setVisible] = useState(false)
  // As an effect event this reads the current props, though the effect below names no
  // dependencies. What it returns is the cleanup of that effect.
  const open = useEffectEvent(() => {
    if (index !== 0 || session.walkthrough_homeSelection) return
    // Without the tip the step counts as done at once. If onNextStep were not called here, the
    // flag would stay unset and the cards locked.
    if (!EditionConfig.showSelectServiceTypeToolTip) return onNextStep()
    // The cleanup stops the timer if the card goes away within these 300 ms.
    const timer = setTimeout(() => setVisible(true), TOOLTIP_DELAY)
    return () => clearTimeout(timer)
  })
  // Runs once for each mount. If the list gives way to the progress view before the tip has been
  // closed, the card mounts again later and the tip starts over.
  useEffect(() => open(), [])
  return {
    isVisible,
    close(): void {
      onNextStep()
      setVisible(false)
    },
  }
}

/**
 * A selected service with two errors first shows a single row that unfolds them. The same two
 * errors on a service that is not selected show at once, with no row to fold them.
 */
function Errors({ item, onButtonSelected }: Pick<Props, 'item' | 'onButtonSelected'>) {
  // Set before the early return, so it outlasts a spell without errors: if new ones come, the list
  // is as the driver left it.
  const [expanded, setExpanded] = useState(false)
  // Returning null also keeps the dividing line of `styles.errors` off a card without errors.
  if (item.errors.length === 0) return null
  return (
    <View style={styles.errors}>
      {item.isSelected && (
        <Pressable
          role="button"
          aria-expanded={expanded}
          style={styles.fold}
          onPress={() => setExpanded(!expanded)}
        >
          <View style={styles.texts}>
            <Text style={styles.issue}>{Strings.ThereAreIssue}</Text>
            <Text style={styles.hint}>{Strings.ClickHere}</Text>
          </View>
          <Image
            source={expanded ? Images.ic_UpBlackArrowIcon : Images.ic_DownBlackArrowIcon}
            style={styles.arrow}
          />
        </Pressable>
      )}
      {/* If the server has refused the check or not answered it, the service is not chosen, and the reason shows. */}
      {(expanded || !item.isSelected) &&
        item.errors.map(error => (
          <ServiceErrorRow
            key={error.id + error.message}
            item={error}
            serviceType={item.service_type_id}
            onSelected={onButtonSelected}
          />
        ))}
    </View>
  )
}

/**
 * Selection is looked at first, so a card that is not selected stays grey even if it has errors.
 * Red needs both a selection and an error.
 */
function getLook({ isSelected, errors }: OfferedService) {
  if (!isSelected) return { border: Colors.BlackColor200, title: Colors.BlackColor900 }
  const color = errors.length > 0 ? Colors.RedColor700 : Colors.PrimaryColor700
  return { border: color, title: color }
}

/** One service: a tap picks it or drops it. */
export function ServiceCard(props: Props) {
  const { item, onSelected } = props
  const tip = useSelectionTip(props)
  const { text, message, image } = getServiceTypeNameAndImage(item.service_type_id)
  const look = getLook(item)
  return (
    <Tooltip text={Strings.selectServiceToolTipMsg} visible={tip.isVisible} onClose={tip.close}>
      <View style={[styles.card, { borderColor: look.border }]}>
        <Clickable
          role="checkbox"
          aria-label={text}
          aria-checked={item.isSelected}
          aria-busy={item.isLoading}
          // The tip is about to open, and would cover whatever the driver presses.
          disabled={EditionConfig.checkAllServiceForOnline || !props.session.walkthrough_homeSelection}
          onDoublePressDelay={1000}
          style={styles.head}
          onPress={() => {
            // Loading is not part of `disabled`, so the press still arrives here and is dropped.
            // Otherwise a second tap would reach the owner before the running check has ended.
            if (!item.isLoading) onSelected()
          }}
        >
          <View style={styles.texts}>
            <Text style={[styles.title, { color: look.title }]}>{text}</Text>
            <Text style={styles.description}>{message}</Text>
          </View>
          <Image source={image} style={styles.image} />
        </Clickable>
        <Errors {...props} />
        {item.isLoading && <ProgressLine style={styles.progress} />}
      </View>
      {item.isSelected && item.errors.length === 0 && (
        <Image source={Images.ic_SelectServiceCheckIcon} style={styles.check} />
      )}
    </Tooltip>
  )
}

/**
 * `overflow: 'hidden'` cuts the progress line to the rounded corners of the card. The check mark
 * reaches over the top and end edges, so it is drawn beside the card and not within it, where it
 * would be cut off too.
 */
const styles = StyleSheet.create({
  card: {
    borderWidth: 1.5,
    borderRadius: SizeScale.size12,
    backgroundColor: Colors.Defaultwhite,
    overflow: 'hidden',
  },
  head: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: SizeScale.size16,
    padding: SizeScale.size16,
  },
  texts: { flex: 1 },
  title: textStyle('bold', 18),
  description: { ...textStyle('regular', 14, Colors.BlackColor600), marginTop: SizeScale.size4 },
  image: { width: SizeScale.size64, height: SizeScale.size64 },
  check: { position: 'absolute', top: -SizeScale.size10, end: -SizeScale.size10 },
  errors: {
    marginHorizontal: SizeScale.size16,
    paddingBottom: SizeScale.size16,
    borderTopWidth: 1,
    borderTopColor: Colors.BlackColor200,
  },
  fold: { minHeight: 44, flexDirection: 'row', alignItems: 'center', paddingTop: SizeScale.size12 },
  issue: textStyle('semibold', 15, Colors.RedColor700),
  hint: textStyle('regular', 14, Colors.BlackColor600),
  arrow: { width: 24, height: 24 },
  progress: { position: 'absolute', bottom: 0, alignSelf: 'center', width: wp(85) },
})
