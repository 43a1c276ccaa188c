import { createContext } from 'react'

/** True within a screen that must show at once, on a slow phone too: its header is drawn before its body. */
export const HeaderFirst = createContext(false)
