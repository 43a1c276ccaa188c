/**
 * Reads a text stored for this tab only. It survives a reload, and also when the phone ends the page because it is short
 * of memory. If the driver has forbidden sites to store data, there is none.
 */
export function readTabNote(name: string): string | null {
  try {
    return sessionStorage.getItem(name)
  } catch {
    return null
  }
}

export function writeTabNote(name: string, text: string | null): void {
  try {
    if (text === null) sessionStorage.removeItem(name)
    else sessionStorage.setItem(name, text)
  } catch (error) {
    console.log('The tab keeps no notes', error)
  }
}
