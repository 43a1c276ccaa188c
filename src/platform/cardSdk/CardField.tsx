import { useCallback } from 'react'
import type { CardClient } from './CardClient'

type Props = { sdk: CardClient; onChange: (isComplete: boolean) => void }

/** The gateway's own field, in which the card is typed. */
export function CardField({ sdk, onChange }: Props) {
  const mount = useCallback(
    (element: HTMLDivElement) => sdk.mountCardField(element, onChange),
    [sdk, onChange],
  )
  return <div ref={mount} />
}
