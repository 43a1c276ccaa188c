import { LogBox as Base } from 'react-native-web'

export const LogBox = {
  ...Base,
  /** Keeps warnings that begin with one of these texts out of the browser's console. */
  ignoreLogs(beginnings: readonly string[]): void {
    const { warn } = console
    console.warn = (...said: unknown[]) => {
      const text = String(said[0])
      if (!beginnings.some(beginning => text.startsWith(beginning))) warn(...said)
    }
  },
}
