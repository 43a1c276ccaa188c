import { useIsFocused } from '@react-navigation/native'
import type { ReactElement } from 'react'
import { CoverContext } from '#/platform/cover'

function Layer({ children }: { children: ReactElement }) {
  const isInFront = useIsFocused()
  return <CoverContext value={!isInFront}>{children}</CoverContext>
}

/** Wraps a screen so that its dialogs show only while the screen is in front, and wait unchanged until then. */
export const screenLayer = ({ children }: { children: ReactElement }) => <Layer>{children}</Layer>
