import { useLayoutEffect, useRef, useState } from 'react'
import type { ModalProps } from 'react-native'
import { Modal as WebModal } from 'react-native-web'
import { useIsCovered } from './cover'
import { holdBackButton } from './hardwareBack'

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
 * It opens on top of all others. While it is open, the back button asks it to close and reaches no listener below. One
 * that is covered keeps all that is in it until it is uncovered.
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
    // The trap around the content holds the focus until the modal has faded, and what is typed meanwhile would be lost.
    frame.toggleAttribute('inert', !visible || isCovered)
    frame.style.visibility = isCovered ? 'hidden' : ''
  }, [visible, isCovered])
  const openings = useOpenings(visible)
  if (openings === 0) return null
  // The page's modals lie in the order in which they were first drawn: a new one for each opening comes out on top.
  return <WebModal key={openings} {...props} ref={content} visible={visible} />
}
