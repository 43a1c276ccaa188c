import type { View } from 'react-native'

type Room = { width: number; height: number }

/** Finds where an element of the screen lies, measured from the upper left corner of a cover such as a modal. */
export function placeUnder(
  cover: View | null,
  element: View | null,
  onPlace: (place: Room & { x: number; y: number }, cover: Room) => void,
): void {
  cover?.measureInWindow((left, top, coverWidth, coverHeight) =>
    element?.measureInWindow((x, y, width, height) =>
      onPlace({ x: x - left, y: y - top, width, height }, { width: coverWidth, height: coverHeight }),
    ),
  )
}
