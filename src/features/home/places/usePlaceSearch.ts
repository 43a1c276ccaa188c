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
/** After so long without another character he has typed what he wants. */
const PAUSE = 800

/** Some editions pay for a search at every few characters only, and once he pauses. */
function isSearched({ length }: string): boolean {
  const step = EditionConfig.placeApiCharCount
  return step <= 0 || length % step === 0
}

/**
 * A search field and the places that its text may mean. Answers come in any order, and none replaces the answer to a
 * later question.
 */
export function usePlaceSearch(getBias: () => Coordinates | undefined) {
  const [text, setText] = useState('')
  const [suggestions, setSuggestions] = useState<PlaceSuggestion[]>([])
  const [awaited, setAwaited] = useState(0)
  /** Searches and picks are numbered. Only a search after `shown`, and only the last pick, still counts. */
  const turns = useRef({ asked: 0, shown: 0, picked: 0 }).current
  const pause = useRef<ReturnType<typeof setTimeout>>(undefined)

  const dropAnswers = useCallback(() => {
    turns.shown = turns.asked
    turns.picked++
  }, [turns])

  useEffect(() => dropAnswers, [dropAnswers])

  /** A failure leaves all as it was. */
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
    /** Writes into the field without a search. */
    setText,

    onChangeText(typed: string): void {
      setText(typed)
      clearTimeout(pause.current)
      const turn = ++turns.asked
      if (isSearched(typed)) setTimeout(search, BEFORE_SEARCH, typed, turn)
      else pause.current = setTimeout(search, PAUSE, typed, turn)
    },

    /** Empties the list, and keeps what is on its way from filling it again or from being picked. */
    clear(): void {
      dropAnswers()
      setSuggestions([])
    },

    /** Finds out where a suggestion lies. */
    async pick(place: PlaceSuggestion, onFound: (position: Coordinates) => void): Promise<void> {
      const turn = ++turns.picked
      const position = await answerTo(getPlaceLatLngFromGoogle(place))
      if (position && turn === turns.picked) onFound(position)
    },
  }
}
