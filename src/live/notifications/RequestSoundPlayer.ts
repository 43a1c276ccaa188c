import { Vibration } from 'react-native'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { onExit } from '#/platform/application'
import { expectSound, onNextTouch, soundFile } from '#/platform/soundFile'
import { type News, tell } from './notices'

export const REQUEST_SOUND = 'new_request_sound.mp3'
export const CANCEL_SOUND = 'beep_twice.mp3'

/** Milliseconds. */
const VIBRATION = 1000
const VIBRATION_PERIOD = 3000

/** For each file that is playing, the function that stops it. */
const playing = new Map<string, () => void>()

function startVibration(file: string): () => void {
  const timer = setInterval(() => {
    Vibration.vibrate(VIBRATION)
    // A request vibrates until its popup stops it. Nothing stops a beep, so it vibrates only once.
    if (file !== REQUEST_SOUND) clearInterval(timer)
  }, VIBRATION_PERIOD)
  return () => {
    clearInterval(timer)
    Vibration.cancel()
  }
}

/** Shows a notice and vibrates, because the driver cannot hear the ring. It begins again when he touches the screen. */
function callWithoutSound(news: News, ring: () => void): () => void {
  tell(news)
  Vibration.vibrate(VIBRATION)
  return onNextTouch(ring)
}

/** Rings when a job is offered, and beeps when one is cancelled. */
export const RequestSoundPlayer = {
  /** Loads the sounds, so that even on a slow network the first request rings at once. */
  prepare(): void {
    soundFile(REQUEST_SOUND)
    soundFile(CANCEL_SOUND)
  },

  /**
   * Plays one of the application's sounds from its start. Returns a function that stops this sound, but none that was
   * started later. A beep does not end a ring. If the driver cannot hear the sound, `news` is shown as a notice.
   */
  playSound(file = REQUEST_SOUND, news?: News): () => void {
    playing.get(file)?.()
    const endVibration = EditionConfig.vibrateOnNewRequest ? startVibration(file) : undefined
    const sound = soundFile(file)
    const isRepeated = file === REQUEST_SOUND && !!EditionConfig.repeatRequestSound
    let endCall: (() => void) | undefined
    const silence = () => {
      if (playing.get(file) !== silence) return
      playing.delete(file)
      sound.stop()
      endVibration?.()
      endCall?.()
    }
    playing.set(file, silence)
    const callIfUnanswered = (unheard: News) => {
      if (playing.get(file) === silence) endCall = callWithoutSound(unheard, () => sound.play({ isRepeated }))
    }
    sound.play({ isRepeated, onUnheard: news && (() => callIfUnanswered(news)) })
    return silence
  },

  stopSound(): void {
    for (const silence of [...playing.values()]) silence()
  },

  /**
   * Call this when the screen of a request opens. Returns a function that stops the ring of this request, but no later
   * one.
   */
  holdRing(): () => void {
    return playing.get(REQUEST_SOUND) ?? (() => {})
  },
}

expectSound(REQUEST_SOUND)
expectSound(CANCEL_SOUND)
onExit(RequestSoundPlayer.stopSound)
