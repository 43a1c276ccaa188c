import { randomId } from './randomId'
import { keepNote, readNote } from './siteNotes'

type BrowserHints = { getHighEntropyValues(hints: string[]): Promise<{ model?: string }> }

const ID = 'device_id'

/** The phone's model, from which its maker can be told. If the browser does not reveal it, the maker of the browser. */
export async function getManufacturer(): Promise<string> {
  const { userAgentData } = navigator as { userAgentData?: BrowserHints }
  const hints = await userAgentData?.getHighEntropyValues(['model'])
  return hints?.model || navigator.vendor
}

/** The phone's address in its local network. Always empty, because no page can read it. */
export const getIpAddress = async (): Promise<string> => ''

/** An id for this phone. It stays the same until the site's data is deleted. */
export async function getUniqueId(): Promise<string> {
  const kept = readNote(ID)
  if (kept) return kept
  const id = randomId()
  keepNote(ID, id)
  return id
}
