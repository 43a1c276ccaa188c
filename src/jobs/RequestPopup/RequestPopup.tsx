import type { ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { Strings } from '#/strings/Strings'
import { Announcement } from '#/ui/Announcement'
import { BottomAlertDialog } from '#/ui/dialogs/BottomAlertDialog'
import { MainContainer } from '#/ui/screen/MainContainer'
import { ScrollContainer } from '#/ui/screen/ScrollContainer'

type Question = { visible: boolean; onYes: () => void; onNo: () => void }

type Props = {
  title: string
  /** Whether he is sure of his answer. */
  question: Question
  /** What the driver decides by. It scrolls where the screen is small. */
  children: ReactNode
  /** What stays in sight: the fare and the buttons. */
  foot: ReactNode
  /** With it the header has a cross. */
  onClose?: () => void
}

/** The frame of every screen that asks a driver whether he takes a job. */
export const RequestPopup = ({ title, question, children, foot, onClose }: Props) => (
  <MainContainer
    header={{
      title,
      backgroundColor: Colors.BlackColor900,
      light: true,
      left: onClose && { image: Images.ic_CloseWhiteIcon, label: 'Close', onPress: onClose },
    }}
  >
    <Announcement text={title} />
    <ScrollContainer tabIndex={0}>
      <View style={styles.details}>{children}</View>
    </ScrollContainer>
    <View style={styles.foot}>{foot}</View>
    <BottomAlertDialog
      visible={question.visible}
      message={Strings.are_you_sure}
      positiveButton={{ title: Strings.yes, onPress: question.onYes }}
      negativeButton={{ title: Strings.no, onPress: question.onNo }}
      onTouchOutside={question.onNo}
    />
  </MainContainer>
)

const styles = StyleSheet.create({
  details: { flex: 1, paddingVertical: SizeScale.size12, gap: SizeScale.size12 },
  foot: {
    padding: SizeScale.size16,
    gap: SizeScale.size12,
    borderTopWidth: 1,
    borderColor: Colors.BlackColor300,
    backgroundColor: Colors.Defaultwhite,
  },
})
