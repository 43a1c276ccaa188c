/** What there was no room for. */
const unkept = new Map<string, string>()

export const readNote = (name: string): string | null => unkept.get(name) ?? localStorage.getItem(name)

export const noteNames = (): string[] => [...unkept.keys(), ...Object.keys(localStorage)]

export function dropNote(name: string): void {
  unkept.delete(name)
  localStorage.removeItem(name)
}

/** Keeps a text for all pages of the application. On a phone without room, only this page has it while it lives. */
export function keepNote(name: string, text: string): void {
  unkept.delete(name)
  try {
    localStorage.setItem(name, text)
  } catch {
    // An old text must not pass for the new one.
    localStorage.removeItem(name)
    unkept.set(name, text)
  }
}
