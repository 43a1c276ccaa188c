const fingers = new Set<number>()

function onDown({ pointerId, isPrimary }: PointerEvent): void {
  // Of a finger that was lifted over a foreign frame the page has heard nothing.
  if (isPrimary) fingers.clear()
  fingers.add(pointerId)
}

const onUp = ({ pointerId }: PointerEvent) => fingers.delete(pointerId)

export function watchHands(): void {
  window.addEventListener('pointerdown', onDown, true)
  window.addEventListener('pointerup', onUp, true)
  window.addEventListener('pointercancel', onUp, true)
}

const TEXT = 'textarea, input:not([type=radio], [type=checkbox], [type=button], [type=range])'

/** Whether nothing has the driver's hands: no text that he types, no modal that waits for him, no finger on the screen. */
export const areHandsFree = (): boolean =>
  fingers.size === 0 &&
  !document.activeElement?.matches(TEXT) &&
  !document.querySelector('[role=dialog]:not([inert] *), dialog[open]')
