/**
 * Notes that only this tab has, also after a reload or when the phone has ended its page for want of memory. Where the
 * driver has forbidden a site to keep anything, there are none.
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
