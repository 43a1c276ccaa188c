import { RunSettings } from '#/base/BuildSettings'

export type DeviceContact = {
  givenName?: string
  middleName?: string
  familyName?: string
  /** As they are stored, punctuation included. */
  phoneNumbers: string[]
  thumbnailPath?: string
}

type ContactPicker = {
  select(fields: string[], options: { multiple: boolean }): Promise<{ name?: string[]; tel?: string[] }[]>
}

/**
 * The contacts that the driver picks in the browser's own dialog, or `undefined` if he closes it. The dialog opens only
 * right after a touch. A browser without such a dialog, as on an iPhone, gets the address book that the build names. If
 * the build names none, `askDriver` lets him enter a contact.
 */
export async function readContacts(
  askDriver: () => Promise<DeviceContact | undefined>,
): Promise<DeviceContact[] | undefined> {
  const picker = (navigator as { contacts?: ContactPicker }).contacts
  if (picker) {
    const picked = await picker.select(['name', 'tel'], { multiple: true })
    if (picked.length === 0) return undefined
    return picked.map(({ name, tel }) => ({ givenName: name?.[0], phoneNumbers: tel ?? [] }))
  }
  if (!RunSettings.CONTACTS_URL) {
    const entered = await askDriver()
    return entered && [entered]
  }
  const reply = await fetch(RunSettings.CONTACTS_URL)
  if (!reply.ok) throw new Error(`The address book answered ${reply.status}`)
  return reply.json()
}
