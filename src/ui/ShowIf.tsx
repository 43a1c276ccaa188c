import type { ReactNode } from 'react'

type Props = { isTrue?: unknown; children?: ReactNode }

export const ShowIf = ({ isTrue, children }: Props) => (isTrue ? children : null)
