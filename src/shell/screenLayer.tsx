import { useIsFocused } from '@react-navigation/native'
import type { ReactElement } from 'react'
import { CoverContext } from '#/platform/cover'

function Layer({ children }: { children: ReactElement }) {
  const isInFront = useIsFocused()
  return <CoverContext value={!isInFront}>{children}</CoverContext>
}

/** What a screen lays over itself belongs to it: it shows only while the screen is in front, and waits whole until then. */
export const screenLayer = ({ children }: { children: ReactElement }) => <Layer>{children}</Layer>
