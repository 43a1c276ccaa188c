import { type ReactNode, useEffect } from 'react'
import { Image, StyleSheet, View } from 'react-native'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { handleAndroidBackButton } from '#/core/navigation/AndroidBackButton'
import { closeTripEnd } from '#/live/inHand/showJobEnd'
import { Button } from '#/ui/buttons/Button'
import { CommonStyle } from '#/ui/CommonStyle'
import { closeHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { ScrollContainer } from '#/ui/screen/ScrollContainer'
import { useIsTurned } from '#/ui/screen/useIsTurned'

type Props = {
  /** Names the job. */
  title: string
  /** The text of the button that opens what follows. */
  buttonTitle: string
  /** The button is disabled until the driver can see his money. */
  isWaiting?: boolean
  onDone: () => void
  /** What the driver gets, and how. */
  money: ReactNode
  /** Everything else. On a phone held sideways it stands beside the money. */
  children: ReactNode
}

/** The last screen of a job, which tells the driver what he gets for it. */
export function TripEndScreen({ title, buttonTitle, isWaiting, onDone, money, children }: Props) {
  const isTurned = useIsTurned()
  useEffect(
    () =>
      handleAndroidBackButton(() => {
        closeTripEnd()
        return true
      }),
    [],
  )
  return (
    <MainContainer isWide header={closeHeader(title, closeTripEnd)}>
      <ScrollContainer>
        <View style={[styles.content, isTurned && CommonStyle.horizontalContainerStyle]}>
          <View style={[styles.part, isTurned && styles.half]}>
            <Image
              source={Images.ic_TripCompletedHeaderIcon}
              style={[styles.picture, isTurned && styles.small]}
            />
            {money}
          </View>
          <View style={[styles.part, isTurned && styles.half]}>{children}</View>
        </View>
      </ScrollContainer>
      <View style={[CommonStyle.footStyle, CommonStyle.columnStyle]}>
        <Button title={buttonTitle} disabled={isWaiting} onPress={onDone} />
      </View>
    </MainContainer>
  )
}

const styles = StyleSheet.create({
  content: { padding: SizeScale.size16, gap: SizeScale.size16 },
  part: { gap: SizeScale.size16 },
  half: { flex: 1 },
  picture: { width: SizeScale.size72, height: SizeScale.size72, alignSelf: 'center' },
  small: { width: SizeScale.size48, height: SizeScale.size48 },
})
