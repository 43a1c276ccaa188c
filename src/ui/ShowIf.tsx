// Others know this by its name: keep it, but build nothing on it.

import type { ReactNode } from 'react'

type Props = { isTrue?: unknown; children?: ReactNode }

export const ShowIf = ({ isTrue, children }: Props) => (isTrue ? children : null)
