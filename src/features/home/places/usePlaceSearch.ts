import { useCallback, useEffect, useRef, useState } from 'react'
import type { Coordinates } from '#/base/geo'
import { EditionConfig } from '#/config/edition/EditionConfig'
import {
  getPlaceLatLngFromGoogle,
  getPlacesFromGoogle,
  type PlaceSuggestion,
} from '#/live/location/LocationService'

/** Milliseconds. */
const BEFORE_SEARCH = 300
/** In milliseconds. After this pause the driver counts as done with typing. */
const PAUSE = 800

/** To save paid searches, some editions search only at every few characters, and when the driver pauses. */
function isSearched({ length }: string): boolean {
  const step = EditionConfig.placeApiCharCount
  return step <= 0 || length % step === 0
}

/**
 * A search field and the places that match its text. Answers may come in any order; an older one never replaces that of
 * a later search.
 */
export function usePlaceSearch(getBias: () => Coordinates | undefined) {
  const [text, setText] = useState('')
  const [suggestions, setSuggestions] = useState<PlaceSuggestion[]>([])
  const [awaited, setAwaited] = useState(0)
  /**
   * Searches and picks are numbered. An answer counts only if its search is later than `shown`, or its pick is the
   * last.
   */
  const turns = useRef({ asked: 0, shown: 0, picked: 0 }).current
  const pause = useRef<ReturnType<typeof setTimeout>>(undefined)

  const dropAnswers = useCallback(() => {
    turns.shown = turns.asked
    turns.picked++
  }, [turns])

  useEffect(() => dropAnswers, [dropAnswers])

  /** Waits for an answer. A failure changes nothing. */
  async function answerTo<Answer>(question: Promise<Answer>): Promise<Answer | undefined> {
    setAwaited(count => count + 1)
    const answer = await question.catch(() => undefined)
    setAwaited(count => count - 1)
    return answer
  }

  async function search(typed: string, turn: number): Promise<void> {
    if (turn <= turns.shown) return
    const { latitude = 0, longitude = 0 } = getBias() ?? {}
    const found = await answerTo(getPlacesFromGoogle(typed, latitude, longitude))
    if (!found || turn <= turns.shown) return
    turns.shown = turn
    setSuggestions(found)
  }

  return {
    text,
    suggestions,
    isLoading: awaited > 0,
    /** Changes the text without a search. */
    setText,

    onChangeText(typed: string): void {
      setText(typed)
      clearTimeout(pause.current)
      const turn = ++turns.asked
      if (isSearched(typed)) setTimeout(search, BEFORE_SEARCH, typed, turn)
      else pause.current = setTimeout(search, PAUSE, typed, turn)
    },

    /** Empties the list. Answers that are still on their way are then ignored. */
    clear(): void {
      dropAnswers()
      setSuggestions([])
    },

    /** Finds the position of a suggestion. */
    async pick(place: PlaceSuggestion, onFound: (position: Coordinates) => void): Promise<void> {
      const turn = ++turns.picked
      const position = await answerTo(getPlaceLatLngFromGoogle(place))
      if (position && turn === turns.picked) onFound(position)
    },
  }
}
