import { useLayoutEffect, useRef } from 'react'
import type { ModalProps } from 'react-native'
import { Modal as WebModal } from 'react-native-web'
import { takePressesForModal } from './backPress'
import { listenToHardwareBack } from './hardwareBack'

/** While it is open, the back button asks it to close and reaches no listener below. */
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
  return <WebModal {...props} visible={visible} />
}
