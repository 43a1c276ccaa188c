import { randomId } from './randomId'
import { keepNote, readNote } from './siteNotes'

type BrowserHints = { getHighEntropyValues(hints: string[]): Promise<{ model?: string }> }

const ID = 'device_id'

/** The phone's model, which tells its maker, where the browser gives it away; else the browser's maker. */
export async function getManufacturer(): Promise<string> {
  const { userAgentData } = navigator as { userAgentData?: BrowserHints }
  const hints = await userAgentData?.getHighEntropyValues(['model'])
  return hints?.model || navigator.vendor
}

/** The phone's address in its own network. No page is told. */
export const getIpAddress = async (): Promise<string> => ''

/** The same for as long as the application stays installed. */
export async function getUniqueId(): Promise<string> {
  const kept = readNote(ID)
  if (kept) return kept
  const id = randomId()
  keepNote(ID, id)
  return id
}
