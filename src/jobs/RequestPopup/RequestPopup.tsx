import { type ReactNode, useState } from 'react'
import { StyleSheet, View, type ViewStyle } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { Strings } from '#/strings/Strings'
import { Announcement } from '#/ui/Announcement'
import { BottomAlertDialog } from '#/ui/dialogs/BottomAlertDialog'
import { MainContainer } from '#/ui/screen/MainContainer'
import { ScrollContainer } from '#/ui/screen/ScrollContainer'
import { useIsHalf, useIsTurned } from '#/ui/screen/useIsTurned'
import { BookedTime, type Booking } from './BookedTime'

type Question = { visible: boolean; onYes: () => void; onNo: () => void }

type Props = {
  title: string
  /** Asks the driver whether he is sure of his answer. */
  question: Question
  /** Tells which job it is. */
  line: ReactNode
  /** The job, if it was booked for a certain time. */
  booking?: Booking
  /** The distance to the pickup and the time left to answer. In half a screen they are always visible. */
  figures: ReactNode
  /** What else helps the driver to decide. It scrolls on a small screen. */
  facts?: ReactNode
  /** The places of the job. On a phone held sideways they stand beside the rest, and in half a screen above it. */
  places: ReactNode
  /** What belongs to the places and stands beneath them. */
  children?: ReactNode
  /** What is always visible: the fare and the buttons. */
  foot: ReactNode
  /** If it is given, the header has a cross. */
  onClose?: () => void
}

/** The frame of every screen that asks the driver whether he takes a job. */
export function RequestPopup({
  title,
  question,
  line,
  booking,
  figures,
  facts,
  places,
  children,
  foot,
  onClose,
}: Props) {
  const isTurned = useIsTurned()
  const isHalf = useIsHalf()
  const isClose = isTurned || isHalf
  const [footHeight, setFootHeight] = useState(0)
  const due = booking && <BookedTime key="due" job={booking} />
  // The keys keep these views when the layout changes, so that the map need not load again.
  const about = (
    <View key="about" style={[styles.facts, isTurned && [styles.half, { paddingBottom: footHeight }]]}>
      {line}
      {!isHalf && due}
      {!isHalf && figures}
      {facts}
    </View>
  )
  const way = (
    <View key="way" style={[styles.places, isTurned && styles.beside]}>
      {places}
      {children}
    </View>
  )
  return (
    <MainContainer
      isWide
      header={{
        title,
        backgroundColor: Colors.BlackColor900,
        light: true,
        left: onClose && { image: Images.ic_CloseWhiteIcon, label: 'Close', onPress: onClose },
      }}
    >
      <Announcement text={title} />
      <ScrollContainer tabIndex={0} style={styles.scroll}>
        <View style={[styles.details, isClose && styles.close, isTurned && styles.turned]}>
          {isHalf ? [due, way, about] : [about, way]}
        </View>
      </ScrollContainer>
      <View
        style={[styles.foot, isClose && styles.closeFoot, isTurned && styles.docked]}
        onLayout={({ nativeEvent }) => setFootHeight(nativeEvent.layout.height)}
      >
        {isHalf && figures}
        {foot}
      </View>
      <BottomAlertDialog
        visible={question.visible}
        message={Strings.are_you_sure}
        positiveButton={{ title: Strings.yes, onPress: question.onYes }}
        negativeButton={{ title: Strings.no, onPress: question.onNo }}
        onTouchOutside={question.onNo}
      />
    </MainContainer>
  )
}

const styles = StyleSheet.create({
  scroll: { flex: 1, containerType: 'size' } as ViewStyle,
  details: { flex: 1, paddingVertical: SizeScale.size12, gap: SizeScale.size12 },
  facts: { gap: SizeScale.size12 },
  places: { flexGrow: 1, gap: SizeScale.size12 },
  close: { paddingVertical: 0 },
  turned: { flexDirection: 'row' },
  // The facts are spread over their half of the screen, whether they are many or few.
  half: { flex: 1, justifyContent: 'space-evenly', gap: 0 },
  // As high as the screen, and always visible while the rest scrolls.
  beside: {
    flex: 1,
    position: 'sticky',
    top: 0,
    minHeight: '100cqh',
    alignSelf: 'flex-start',
    paddingBottom: SizeScale.size12,
  } as unknown as ViewStyle,
  foot: {
    padding: SizeScale.size16,
    paddingTop: SizeScale.size12,
    gap: SizeScale.size12,
    borderTopWidth: 1,
    borderColor: Colors.BlackColor300,
    backgroundColor: Colors.Defaultwhite,
  },
  closeFoot: { paddingTop: SizeScale.size8, paddingBottom: SizeScale.size8, gap: SizeScale.size8 },
  docked: { position: 'absolute', bottom: 0, start: 0, width: '50%' },
})
