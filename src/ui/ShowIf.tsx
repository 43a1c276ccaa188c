// Nothing here uses this. Others may know it by this name, so keep it, but do not build on it.

import type { ReactNode } from 'react'

type Props = { isTrue?: unknown; children?: ReactNode }

export const ShowIf = ({ isTrue, children }: Props) => (isTrue ? children : null)
