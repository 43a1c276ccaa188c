import { useLayoutEffect, useRef, useState } from 'react'
import type { ModalProps } from 'react-native'
import { Modal as WebModal } from 'react-native-web'
import { takePressesForModal } from './backPress'
import { listenToHardwareBack } from './hardwareBack'

function useOpenings(visible: boolean): number {
  const [openings, setOpenings] = useState(0)
  const [wasVisible, setWasVisible] = useState(false)
  if (visible !== wasVisible) {
    setWasVisible(visible)
    if (visible) setOpenings(openings + 1)
  }
  return openings
}

/** It opens on top of all others. While it is open, the back button asks it to close and reaches no listener below. */
export function Modal({ visible = true, onRequestClose, ...props }: ModalProps) {
  const close = useRef(onRequestClose)
  useLayoutEffect(() => {
    close.current = onRequestClose
  })
  useLayoutEffect(() => {
    if (!visible) return
    listenToHardwareBack()
    return takePressesForModal(() => (close.current as (() => void) | undefined)?.())
  }, [visible])
  const content = useRef<HTMLElement & InstanceType<typeof WebModal>>(null)
  useLayoutEffect(() => {
    // The trap around the content holds the focus until the modal has faded, and what is typed meanwhile would be lost.
    if (!visible) content.current?.parentElement?.parentElement?.setAttribute('inert', '')
  }, [visible])
  const openings = useOpenings(visible)
  if (openings === 0) return null
  // The page's modals lie in the order in which they were first drawn: a new one for each opening comes out on top.
  return <WebModal key={openings} {...props} ref={content} visible={visible} />
}
