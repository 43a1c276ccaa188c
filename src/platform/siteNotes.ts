/** Texts for which the phone had no storage left. They last as long as this page. */
const unkept = new Map<string, string>()

export const readNote = (name: string): string | null => unkept.get(name) ?? localStorage.getItem(name)

export const noteNames = (): string[] => [...unkept.keys(), ...Object.keys(localStorage)]

export function dropNote(name: string): void {
  unkept.delete(name)
  localStorage.removeItem(name)
}

/**
 * Stores a text for all pages of the application, also after a restart. If the phone has no storage left, only this page
 * has it.
 */
export function keepNote(name: string, text: string): void {
  unkept.delete(name)
  try {
    localStorage.setItem(name, text)
  } catch {
    // Other pages and the next start must not take the old text for the current one.
    localStorage.removeItem(name)
    unkept.set(name, text)
  }
}

/** Asks the browser not to delete the driver's data when the phone is full. Phones' browsers decide without asking him. */
export async function askToKeepData(): Promise<void> {
  await navigator.storage?.persist().catch(error => console.log('The data may be deleted', error))
}
