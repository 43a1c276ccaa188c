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

/** The browser has refused to ring. Shows a notice and vibrates instead, and rings when the driver touches the screen. */
function callWithoutSound(player: ReturnType<typeof soundFile>, news: News): () => void {
  tell(news)
  Vibration.vibrate(VIBRATION)
  return onNextTouch(() => player.play().catch(error => console.log('Not played', error)))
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
   * started later. A beep does not end a ring. If the browser refuses to play the sound, `news` is shown as a notice.
   */
  playSound(file = REQUEST_SOUND, news?: News): () => void {
    playing.get(file)?.()
    const endVibration = EditionConfig.vibrateOnNewRequest ? startVibration(file) : undefined
    const player = soundFile(file)
    player.loop = file === REQUEST_SOUND && !!EditionConfig.repeatRequestSound
    player.volume = 1
    player.currentTime = 0
    let endCall: (() => void) | undefined
    player.play().catch(error => {
      console.log('Not played', file, error)
      // Browsers refuse sounds as long as the page was not touched since it opened.
      const isRefused = error.name === 'NotAllowedError' && playing.get(file) === silence
      if (isRefused && news) endCall = callWithoutSound(player, news)
    })

    const silence = () => {
      if (playing.get(file) !== silence) return
      playing.delete(file)
      player.pause()
      endVibration?.()
      endCall?.()
    }
    playing.set(file, silence)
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
