import { createContext } from 'react'

/** True inside a screen that must open at once even on a slow phone. Its header is then drawn before its body. */
export const HeaderFirst = createContext(false)
