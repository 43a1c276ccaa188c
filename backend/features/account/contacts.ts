/*
 * Keeps the emergency contacts of each driver, and beside them an address book for each world. The
 * routes list, add and remove contacts in the object that `contactsOf` gives for the driver, and
 * the panel reads the same object, so they rely on getting the same one each time. The address
 * book is separate: a person put into it at the desk does not become anybody's contact.
 */
import type { DeskAction } from '../../core/DeskAction.ts'
import { driversIn, perDriver } from '../../core/drivers.ts'
import type { Panel } from '../../core/Feature.ts'
import { plain, refusal, success } from '../../core/http.ts'
import type { Route } from '../../core/Route.ts'
import { perWorld } from '../../core/World.ts'

type EmergencyContact = {
  user_contact_id: number
  user_contact_name: string
  user_contact_dial_code: string
  user_contact_phone_number: string
}

const MOST_CONTACTS = 5

/**
 * The ids of driver 2 start at 2001. `lastId` only rises, so the id of a removed contact is not
 * given out again, and two drivers' ids stay apart for the first thousand contacts of each.
 */
const contactsOf = perDriver(({ user }) => ({ lastId: user.id * 1000, list: [] as EmergencyContact[] }))

/** Stands for the phone's address book, for browsers that do not let a page read it. */
const addressBookIn = perWorld(() => [
  { givenName: 'Mira', familyName: 'Marsh', phoneNumbers: ['(202) 555-0143'] },
  { givenName: 'Kofi', familyName: 'Yao', phoneNumbers: ['+225 07 12 34 56 78'] },
  { givenName: 'Garage', familyName: '', phoneNumbers: ['+1 202-555-0177', '+1 202-555-0178'] },
])

const path = 'v3.2/base/user_contacts'

export const contactRoutes: Route[] = [
  { method: 'GET', for: 'anyone', path: 'address_book', answer: world => plain(addressBookIn(world)) },
  {
    method: 'GET',
    path: `${path}/:user_id`,
    answer: (_world, _request, driver) => success({ contact_list: contactsOf(driver).list }),
  },
  {
    method: 'POST',
    path,
    needs: ['user_id', 'contact_name', 'phone_number', 'dial_code'],
    answer(_, { params }, driver) {
      const contacts = contactsOf(driver)
      // Only digits may follow the dial code: "+1 2025550143" passes, "+1 202-555-0143" does not.
      // Numbers from the address book must therefore lose their brackets, spaces and dashes before
      // they are sent here.
      if (!/^\+\d+ \d+$/.test(`${params.dial_code} ${params.phone_number}`))
        return refusal('This is no phone number')
      // Checked before the contact is added, so the fifth gets in and the sixth is refused.
      if (contacts.list.length >= MOST_CONTACTS)
        return refusal(`You can have ${MOST_CONTACTS} contacts at most`)
      contacts.list.push({
        user_contact_id: ++contacts.lastId,
        user_contact_name: String(params.contact_name),
        user_contact_dial_code: String(params.dial_code),
        user_contact_phone_number: String(params.phone_number),
      })
      return success()
    },
  },
  {
    method: 'DELETE',
    path,
    needs: ['user_id', 'emergency_contact_id'],
    answer(_, { params }, driver) {
      const { list } = contactsOf(driver)
      const index = list.findIndex(
        ({ user_contact_id }) => user_contact_id === Number(params.emergency_contact_id),
      )
      // Must come before `splice`, which would take an index of -1 as the last contact and remove
      // that one.
      if (index < 0) return refusal('You have no such contact')
      list.splice(index, 1)
      return success()
    },
  },
]

export const addToAddressBook: DeskAction = {
  name: 'address-book',
  label: "Put somebody into the phone's address book",
  fields: () => ({ givenName: 'Tomas', familyName: 'Berg', number: '+1 202-555-0165' }),
  labels: { givenName: 'given name', familyName: 'family name' },
  // Without a number the person is added with an empty list. The answer is the new length of the
  // book.
  run: (world, { givenName = '', familyName = '', number }) =>
    addressBookIn(world).push({ givenName, familyName, phoneNumbers: number ? [number] : [] }),
}

export const contactPanel: Panel = {
  title: 'Emergency contacts',
  columns: ['Driver', 'Contact', 'Number'],
  rows: world =>
    driversIn(world).flatMap(driver =>
      contactsOf(driver).list.map(contact => [
        driver.user.first_name,
        contact.user_contact_name,
        `${contact.user_contact_dial_code} ${contact.user_contact_phone_number}`,
      ]),
    ),
}
