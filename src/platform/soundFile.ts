import { isIPhone } from './phoneSystem'

/** One of the application's sounds. */
type Sound = {
  /** Loads the sound ahead of time, so that it later starts at once even on a slow connection. */
  load(): void
  /**
   * Plays the sound from its start, at full volume. `onUnheard` is called if the driver cannot hear it, mostly because the
   * page was not touched since it opened.
   */
  play(options?: { isRepeated?: boolean; onUnheard?: () => void }): void
  stop(): void
  isPlaying(): boolean
}

/**
 * Calls back once, at the next tap or key press. From then on the browser lets the page play sounds; scrolling is not
 * enough for that. Returns a function that unsubscribes.
 */
export function onNextTouch(listener: () => void): () => void {
  const listening = new AbortController()
  const hear = () => {
    // The end of a scroll is an event, too. Only the browser knows what it takes for an act of the driver.
    if (!navigator.userActivation.isActive) return
    listening.abort()
    listener()
  }
  // In these Safari lets a page play.
  for (const type of ['touchend', 'click', 'keydown'])
    window.addEventListener(type, hear, { capture: true, passive: true, signal: listening.signal })
  return () => listening.abort()
}

/**
 * An iPhone's mute switch silences all sounds but those of audio elements. Safari lets each element play only after it was
 * itself loaded or started in a touch, so it is made once and never replaced, not even if its sound has failed to load.
 */
function soundOfElement(address: string): Sound {
  const player = new Audio(address)
  player.preload = 'auto'
  onNextTouch(() => player.paused && player.load())
  return {
    load() {
      if (player.error) player.load()
    },
    play({ isRepeated = false, onUnheard } = {}) {
      player.loop = isRepeated
      player.volume = 1
      player.currentTime = 0
      player.play().catch(error => {
        console.log('Not played', address, error)
        if (error.name === 'NotAllowedError') onUnheard?.()
      })
    },
    stop: () => player.pause(),
    isPlaying: () => !player.paused,
  }
}

/** Milliseconds after which a sound that does not run yet counts as unheard. */
const LONGEST_START = 1000
const LONGEST_LOADING = 10_000

async function decode(address: string): Promise<AudioBuffer> {
  const reply = await fetch(address, { signal: AbortSignal.timeout(LONGEST_LOADING) })
  // This context plays nothing, so it needs no touch. Most phones play at its rate.
  return new OfflineAudioContext(1, 1, 48_000).decodeAudioData(await reply.arrayBuffer())
}

/**
 * An Android phone takes a longer sound of an audio element for music. It then stops the driver's own, is silent during a
 * call, and offers to play the sound again. Web Audio is mixed with all else.
 */
function soundOfWebAudio(address: string): Sound {
  let decoded: Promise<AudioBuffer> | undefined
  const read = () => {
    decoded ??= decode(address).catch(error => {
      decoded = undefined
      throw error
    })
    return decoded
  }
  const report = (error: unknown) => console.log('Not played', address, error)
  let end: (() => void) | undefined
  return {
    load: () => void read().catch(report),
    play({ isRepeated = false, onUnheard } = {}) {
      end?.()
      // A new one each time: an earlier one may have been refused or interrupted, or have lost its loudspeaker.
      let context: AudioContext | undefined
      const look = () => {
        // Without a loudspeaker the clock may stand still though the context says that it is running.
        if (context?.state === 'running' && context.currentTime) return
        if (onUnheard) onUnheard()
        // Else some browsers would begin at a touch much later.
        else endThis()
      }
      let check = onUnheard && setTimeout(look, LONGEST_START)
      const endThis = () => {
        if (end !== endThis) return
        end = undefined
        clearTimeout(check)
        context?.close()
      }
      end = endThis
      async function start(): Promise<void> {
        const buffer = await read()
        if (end !== endThis) return
        context = new AudioContext()
        const source = new AudioBufferSourceNode(context, { buffer, loop: isRepeated })
        source.connect(context.destination)
        source.onended = endThis
        source.start()
        // A sound that nobody waits for may load for as long as it takes.
        check ??= setTimeout(look, LONGEST_START)
      }
      start().catch(error => {
        report(error)
        if (!onUnheard) endThis()
      })
    },
    stop: () => end?.(),
    isPlaying: () => !!end,
  }
}

/**
 * Safari refuses Web Audio outside of a touch, on a Macintosh, too. The number of touch points is left out because only
 * that tells a Macintosh from an iPad.
 */
const isSafari = isIPhone({ userAgent: navigator.userAgent })

/**
 * Calls back if the page cannot ring before the driver has touched it. An installed application always can, and so can a
 * site of which the browser has learned that it may. So this asks the browser, which refuses even an element without a
 * sound.
 */
export function whenMute(tell: () => void): void {
  if (navigator.userActivation.hasBeenActive) return
  if (isSafari) tell()
  else new Audio().play().catch(({ name }) => name === 'NotAllowedError' && tell())
}

const sounds = new Map<string, Sound>()

/** The sound in this file. It begins to load at the first call. */
export function soundFile(name: string): Sound {
  let sound = sounds.get(name)
  if (!sound) {
    const address = new URL(`sounds/${name}`, document.baseURI).href
    sound = isSafari ? soundOfElement(address) : soundOfWebAudio(address)
    sounds.set(name, sound)
  }
  sound.load()
  return sound
}

/**
 * Call this at the start for each sound that may have to play without a touch. In Safari the driver may touch the screen
 * only once before he waits for a request.
 */
export function expectSound(name: string): void {
  if (isSafari) soundFile(name)
}
