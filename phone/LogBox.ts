import { LogBox as Base } from 'react-native-web'

export const LogBox = {
  ...Base,
  /** Hides warnings in the browser's console that begin with one of these texts. */
  ignoreLogs(beginnings: readonly string[]): void {
    const { warn } = console
    console.warn = (...said: unknown[]) => {
      const text = String(said[0])
      if (!beginnings.some(beginning => text.startsWith(beginning))) warn(...said)
    }
  },
}
