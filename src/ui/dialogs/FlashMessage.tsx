/*
 * Shows one message at a time and removes it when its time is up. `showDialog` puts the message
 * into the state, which starts a timer in the effect; `hideDialog` or the timer empties the state
 * again. A new message replaces the old one at once, without a queue.
 */
import { useEffect, useState } from 'react'
import { Image, StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { NoticeArea } from '#/platform/NoticeArea'
import { MyCardView } from '#/ui/MyCardView'
import { motion } from '#/ui/motion'
import { appWide, type InstanceRef, useInstance } from './appWide'

type Flash = {
  message?: string
  /** Milliseconds; five seconds if absent. */
  duration?: number
}

/** A message at the bottom of the screen that disappears by itself. */
export const FlashMessage = appWide(function FlashMessage({ onRef }: InstanceRef<[Flash]>) {
  const [flash, setFlash] = useState<Flash>()
  useInstance<[Flash]>(
    () => ({
      // A copy, so that the same message starts its time again when it is shown again.
      showDialog(next) {
        setFlash({ ...next })
        // There is no function to take back this one message, so callers end it early with
        // `hideDialog`.
        return undefined
      },
      hideDialog: () => setFlash(undefined),
    }),
    onRef,
  )

  useEffect(() => {
    if (!flash) return
    // Only an absent duration becomes 5000; a 0 is kept.
    const timer = setTimeout(() => setFlash(undefined), flash.duration ?? 5000)
    // Stops the old timer when a message is replaced. One shown at 0 and again at 3000 therefore
    // goes at 8000, not at 5000.
    return () => clearTimeout(timer)
  }, [flash])

  if (!flash) return null
  return (
    <NoticeArea>
      <View role="alert" style={[styles.row, motion.rise]}>
        <MyCardView style={styles.card}>
          <Image source={Images.ic_user_cancel} style={styles.image} />
          <Text style={styles.message}>{flash.message}</Text>
        </MyCardView>
      </View>
    </NoticeArea>
  )
})

const styles = StyleSheet.create({
  row: { padding: SizeScale.size12, pointerEvents: 'auto' },
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 16,
    padding: SizeScale.size16,
    borderRadius: 12,
    backgroundColor: Colors.Defaultwhite,
  },
  image: { width: SizeScale.size40, height: SizeScale.size40, tintColor: Colors.PrimaryColor700 },
  message: {
    flex: 1,
    color: Colors.PrimaryColor700,
    fontFamily: Fonts.name.regular,
    fontSize: Fonts.size._18px,
  },
})
