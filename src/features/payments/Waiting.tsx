import { useFocusEffect } from '@react-navigation/native'
import { type ReactNode, useCallback, useEffect, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { SizeScale } from '#/config/look/SizeScale'
import { handleAndroidBackButton } from '#/core/navigation/AndroidBackButton'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { CommonStyle } from '#/ui/CommonStyle'
import { Covered } from '#/ui/screen/Covered'
import { ProgressView } from '#/ui/screen/ProgressView'
import { useLatest } from '#/ui/useLatest'

type Props = {
  isWaiting: boolean
  /** Lets the driver leave before the result is there. The button appears once he has waited for long. */
  onGoOn?: () => void
  /** Tells the driver what happens if he leaves. */
  message?: string
  /** The title of the button with which the driver leaves. */
  goOnTitle?: string
  /** Handles the phone's back button while the screen is in front and nothing is awaited. */
  onBack: () => void
  children: ReactNode
}

/** In milliseconds. After that the driver is told what happens if he leaves, and can do so. */
const LONG = 8000

/**
 * Blocks this one screen while money is on its way. A gateway may take minutes. The application's general spinner would
 * follow the driver to a job that he accepts meanwhile.
 */
export function Waiting({
  isWaiting,
  onGoOn,
  message = Strings.wallet_will_tell,
  goOnTitle = Strings.go_on,
  onBack,
  children,
}: Props) {
  const [isLong, setIsLong] = useState(false)
  useEffect(() => {
    if (!isWaiting) return
    const timer = setTimeout(() => setIsLong(true), LONG)
    return () => {
      clearTimeout(timer)
      setIsLong(false)
    }
  }, [isWaiting])
  const goOn = isLong ? onGoOn : undefined
  const back = useLatest(isWaiting ? goOn : onBack)
  useFocusEffect(
    useCallback(
      () =>
        handleAndroidBackButton(() => {
          back()
          return true
        }),
      [back],
    ),
  )
  return (
    <View style={CommonStyle.containerStyle}>
      <Covered isCovered={isWaiting} style={CommonStyle.containerStyle}>
        {children}
      </Covered>
      {isWaiting && <ProgressView message={goOn && message} style={[styles.cover, goOn && styles.plain]} />}
      {goOn && (
        <View style={styles.foot}>
          <Button title={goOnTitle} onPress={() => goOn()} />
        </View>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  cover: { paddingHorizontal: SizeScale.size24, backgroundColor: Colors.Whitetransparent84 },
  /** Text over a form that shines through is hard to read. */
  plain: { backgroundColor: Colors.Defaultwhite },
  foot: { position: 'absolute', bottom: 0, start: 0, end: 0, padding: SizeScale.size16 },
})
