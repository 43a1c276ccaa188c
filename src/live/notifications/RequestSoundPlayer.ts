import { Vibration } from 'react-native'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { onExit } from '#/platform/application'
import { soundFile } from '#/platform/soundFile'

export const REQUEST_SOUND = 'new_request_sound.mp3'
export const CANCEL_SOUND = 'beep_twice.mp3'

/** Milliseconds. */
const VIBRATION = 1000
const VIBRATION_PERIOD = 3000

/** By file: how to silence what was started last. */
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

/** Rings when a job is offered, and beeps when one is cancelled. */
export const RequestSoundPlayer = {
  /** Loads the sounds, so that the first request of a slow line rings at once. */
  prepare(): void {
    soundFile(REQUEST_SOUND)
    soundFile(CANCEL_SOUND)
  },

  /**
   * Plays one of the application's sounds from its start. What it gives back silences this one only, never a later one;
   * a beep does not end a ring.
   */
  playSound(file = REQUEST_SOUND): () => void {
    playing.get(file)?.()
    const endVibration = EditionConfig.vibrateOnNewRequest ? startVibration(file) : undefined
    const player = soundFile(file)
    player.loop = file === REQUEST_SOUND && !!EditionConfig.repeatRequestSound
    player.volume = 1
    player.currentTime = 0
    // A page that was not touched since it opened may make no sound.
    player.play().catch(error => console.log('Not played', file, error))

    const silence = () => {
      if (playing.get(file) !== silence) return
      playing.delete(file)
      player.pause()
      endVibration?.()
    }
    playing.set(file, silence)
    return silence
  },

  /** Silences everything. */
  stopSound(): void {
    for (const silence of [...playing.values()]) silence()
  },

  /** For the screen of a request, as it opens: what it gives back ends the ring that called for this screen, no later one. */
  holdRing(): () => void {
    return playing.get(REQUEST_SOUND) ?? (() => {})
  },
}

onExit(RequestSoundPlayer.stopSound)
