import { parsePhoneNumber } from 'awesome-phonenumber'
import type { PickedContact } from '#/core/navigation/params/account'
import type { DeviceContact } from '#/platform/contacts'

const namesOf = ({ givenName, middleName, familyName }: DeviceContact) =>
  [givenName, middleName, familyName].map(name => name ?? '')

export const nameOf = (contact: DeviceContact): string => namesOf(contact).join(' ')

export const numberOf = (contact: DeviceContact): string => contact.phoneNumbers[0] ?? ''

/** The contacts that have a phone number, sorted by the character codes of their given names. */
export const callable = (contacts: DeviceContact[]): DeviceContact[] =>
  contacts
    .filter(({ phoneNumbers }) => phoneNumbers.length > 0)
    .sort((one, other) => {
      const [first, second] = [one.givenName ?? '', other.givenName ?? '']
      return Number(first > second) - Number(first < second)
    })

export const filterContacts = (contacts: DeviceContact[], text: string): DeviceContact[] =>
  contacts.filter(
    contact =>
      namesOf(contact).join('').toLowerCase().includes(text.toLowerCase()) ||
      numberOf(contact).includes(text),
  )

/** Returns nothing for a number that cannot be dialled. A number without a "+" is taken to be one of `regionCode`. */
export function toPicked(contact: DeviceContact, regionCode: string | undefined): PickedContact | undefined {
  const text = numberOf(contact)
  const { possible, countryCode, number } = parsePhoneNumber(text, /^\W*\+/.test(text) ? {} : { regionCode })
  if (!possible || !countryCode || !number?.significant) return undefined
  return { name: nameOf(contact), dial_code: countryCode, number: number.significant }
}
