import { useEffect, useState } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { SizeScale } from '#/config/look/SizeScale'
import { wp } from '#/config/look/sizes'
import { presentWait, rememberAsker, type Wait } from '#/core/navigation/asker'
import { store } from '#/core/store/store'
import { steadyTime } from '#/platform/phoneClock'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { Spinner } from '#/ui/Spinner'
import { textStyle } from '#/ui/textStyle'
import { appWide, type InstanceRef, useInstance } from './appWide'
import { type Cover, createLayer } from './createLayer'
import { Popup } from './Popup'
import { showErrorToast } from './toasts'

/** For something that takes long: a message for the driver, and buttons for what he can do. */
type Progress = Cover & { message?: string; buttons?: { title: string; onPress: () => void }[] }

/**
 * The milliseconds for which a spinner may cover the work of a driver, with SOS and the end of his job beneath it. They are for
 * all calls together that one press needs.
 */
const LONGEST_COVER = 20_000
/** Milliseconds. */
const TICK = 1000

function isAtWork(): boolean {
  const { session, trip } = store.getState()
  return !!session.isOnline || trip.currentTrip.id !== undefined
}

/** The wait whose spinner covers the screen now. */
let covering: Wait | undefined

function endWait(wait: Wait): void {
  if (wait.isOver) return
  wait.isOver = true
  for (const tell of [...wait.onOver]) tell()
}

/** Another wait begins while a spinner covers the screen. The driver sees only one, so they end together. */
function join(wait: Wait): void {
  const first = covering
  if (!first || first === wait) return
  wait.covered = Math.max(wait.covered, first.covered)
  wait.onOver.add(() => endWait(first))
}

/**
 * A spinner that blocks the screen while the screen waits for something. One `hide` removes it, however often `show`
 * was called. If `show` is called again, the new message replaces the old one.
 *
 * While the driver is online or has work in hand, it goes by itself after 20 seconds. He reads that something went wrong,
 * and may press again. What becomes of the calls is written in `net/request/lateCalls.ts`.
 */
export const ProgressDialog = appWide(function ProgressDialog({ onRef }: InstanceRef<[progress?: Progress]>) {
  const [{ visible, progress }, setShown] = useState<{
    visible: boolean
    progress?: Progress & { wait: Wait }
  }>({
    visible: false,
  })
  const [layer] = useState(() =>
    createLayer<Progress & { wait: Wait }>(
      next => {
        covering = next?.wait
        setShown(({ progress: last }) => ({ visible: !!next, progress: next ?? last }))
      },
      () => true,
    ),
  )
  useEffect(() => layer.follow(), [layer])
  useInstance<[progress?: Progress]>(() => {
    /** A wait that is over has no spinner any more. One that shows belongs to another press. */
    const hideDialog = () => void (presentWait().isOver || layer.hideOwn())
    return {
      showDialog(now = {}) {
        const wait = presentWait()
        if (wait.isOver) return () => {}
        join(wait)
        wait.hasSpinner = true
        const forAsker = rememberAsker()
        layer.lay({ ...now, wait })
        return () => forAsker(hideDialog)
      },
      hideDialog,
    }
  }, onRef)
  const { message, buttons, wait } = progress ?? {}

  const hasButtons = !!buttons
  useEffect(() => {
    if (!visible || !wait) return
    // Where there are buttons, the driver himself decides how long he waits.
    if (hasButtons) wait.covered = 0
    let last = steadyTime()
    const ticks = setInterval(() => {
      const now = steadyTime()
      // While the phone sleeps, the driver does not wait, and the answer may be there when it wakes.
      if (isAtWork() && !hasButtons) wait.covered += Math.min(now - last, 2 * TICK)
      last = now
      if (wait.covered < LONGEST_COVER) return
      layer.hide()
      showErrorToast(Strings.something_went_wrong)
      endWait(wait)
    }, TICK)
    return () => clearInterval(ticks)
  }, [visible, wait, hasButtons, layer])

  return (
    <Popup visible={visible} label={Strings.loading}>
      <View style={message ? styles.box : styles.circle}>
        <Spinner size="large" color={Colors.PrimaryColor500} />
        {message && <Text style={styles.message}>{message}</Text>}
        {buttons?.map(button => (
          <Button key={button.title} bordered style={styles.button} {...button} />
        ))}
      </View>
    </Popup>
  )
})

const styles = StyleSheet.create({
  circle: {
    width: 80,
    height: 80,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 40,
    backgroundColor: Colors.Defaultwhite,
  },
  box: {
    width: wp(80),
    gap: SizeScale.size16,
    padding: SizeScale.size24,
    borderRadius: SizeScale.size12,
    backgroundColor: Colors.Defaultwhite,
  },
  message: { ...textStyle('medium', 17), textAlign: 'center' },
  button: { alignSelf: 'stretch' },
})
