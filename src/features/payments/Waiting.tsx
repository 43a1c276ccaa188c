import { useFocusEffect } from '@react-navigation/native'
import { type ReactNode, useCallback } from 'react'
import { StyleSheet, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { handleAndroidBackButton } from '#/core/navigation/AndroidBackButton'
import { CommonStyle } from '#/ui/CommonStyle'
import { Covered } from '#/ui/screen/Covered'
import { ProgressView } from '#/ui/screen/ProgressView'
import { useLatest } from '#/ui/useLatest'

type Props = {
  isWaiting: boolean
  /** Stands below the spinner, where it is not plain for what he waits. */
  reason?: string
  /** The phone's back button, while the screen is in front and nothing is awaited. */
  onBack: () => void
  children: ReactNode
}

/**
 * Blocks one screen while money is on its way. A gateway may take minutes, and the application's own spinner would follow
 * the driver to the job that he takes meanwhile.
 */
export function Waiting({ isWaiting, reason, onBack, children }: Props) {
  const back = useLatest(isWaiting ? undefined : onBack)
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
      {isWaiting && <ProgressView message={reason} style={styles.cover} />}
    </View>
  )
}

const styles = StyleSheet.create({ cover: { backgroundColor: Colors.Whitetransparent84 } })
