import { useLayoutEffect, useRef, useState } from 'react'
import type { ModalProps } from 'react-native'
import { Modal as WebModal } from 'react-native-web'
import { useIsCovered } from './cover'
import { holdBackButton } from './hardwareBack'

/** Counts how often the modal has opened. */
function useOpenings(visible: boolean): number {
  const [openings, setOpenings] = useState(0)
  const [wasVisible, setWasVisible] = useState(false)
  if (visible !== wasVisible) {
    setWasVisible(visible)
    if (visible) setOpenings(openings + 1)
  }
  return openings
}

/**
 * A new modal opens on top of all others. While it is open, the back button calls its `onRequestClose` and no listener of
 * the screens below. If a request covers the modal, it is hidden but keeps its content.
 */
export function Modal({ visible = true, onRequestClose, ...props }: ModalProps) {
  const close = useRef(onRequestClose)
  useLayoutEffect(() => {
    close.current = onRequestClose
  })
  const isCovered = useIsCovered()
  useLayoutEffect(() => {
    if (!visible || isCovered) return
    return holdBackButton(() => (close.current as (() => void) | undefined)?.())
  }, [visible, isCovered])
  const content = useRef<HTMLElement & InstanceType<typeof WebModal>>(null)
  useLayoutEffect(() => {
    const frame = content.current?.parentElement?.parentElement
    if (!frame) return
    // react-native-web keeps the focus inside a modal until it has faded out. Without `inert`, text typed meanwhile would
    // be lost.
    frame.toggleAttribute('inert', !visible || isCovered)
    frame.style.visibility = isCovered ? 'hidden' : ''
  }, [visible, isCovered])
  const openings = useOpenings(visible)
  if (openings === 0) return null
  // Modals lie above each other in the order in which they were created. With a new key for each opening, a new one is
  // created, so it is on top.
  return <WebModal key={openings} {...props} ref={content} visible={visible} />
}
