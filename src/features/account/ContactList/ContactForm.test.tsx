/*
 * Runs the emergency contact screens in a browser with a server that answers by path, on a phone
 * that shows no contacts. One test follows a typed contact through its checks to the request, the
 * other cancels the dialog.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { RunSettings } from '#/base/BuildSettings'
import { getCountryList } from '#/config/look/countries'
import { NavigationService } from '#/core/navigation/NavigationService'
import { openScreen } from '#/testing/accountScreens'
import { answerByPath } from '#/testing/answerByPath'
import { button, field } from '#/testing/controls'
import { openRoutes } from '#/testing/openRoutes'

const dialog = page.getByRole('dialog')

beforeEach(() => {
  vi.spyOn(RunSettings, 'CONTACTS_URL', 'get').mockReturnValue('')
})

const add = dialog.getByRole('button', { name: 'Add' })

test('on a phone that shows no contacts the driver enters one, which is checked and confirmed like any other', async () => {
  const { sent } = answerByPath({ user_contacts: { contact_list: [] } })
  // Gives the form its dial code, which is what lets a number typed without "+" be parsed.
  const default_country = getCountryList().find(({ shortName }) => shortName === 'GB')
  await openScreen('EmergencyContacts', undefined, { default_country })
  await button('+Add more contacts').click()
  await add.click()
  await expect.element(dialog).toHaveTextContent('Please enter first name')
  await field('First name').fill('Mira')
  await field('Mobile Number').fill('12')
  await add.click()
  await expect.element(dialog).toHaveTextContent('Please enter valid mobile number')

  // The list of countries, or any other screen, opens above the dialog.
  NavigationService.push('HelpList')
  // The form hides its dialog while its screen is not in front.
  await expect.element(dialog).not.toBeInTheDocument()
  NavigationService.goBack()
  // The name is not typed again: the form stays mounted behind the other screen and keeps its
  // values.
  await field('Mobile Number').fill('020 7946 0018')
  await add.click()

  await page.getByRole('radio', { name: /Mira/ }).click()
  await button('DONE').click()
  // Two blanks follow the name because the empty middle and family names are joined with blanks
  // too. The number is parsed from "+44 020 7946 0018", which drops the leading zero of the
  // national form.
  const contact = { contact_name: 'Mira  ', dial_code: '+44', phone_number: '2079460018' }
  // Polls because the request follows the tap asynchronously, and skips empty entries among the
  // recorded ones.
  await expect.poll(() => sent('user_contacts').filter(Boolean)).toEqual([expect.objectContaining(contact)])
})

test('a driver who enters no contact is back at his list', async () => {
  answerByPath({ user_contacts: { contact_list: [] } })
  await openScreen('EmergencyContacts')
  await button('+Add more contacts').click()
  await dialog.getByRole('button', { name: 'CANCEL' }).click()
  await expect.poll(openRoutes).toEqual(['Home', 'EmergencyContacts'])
  await expect.element(dialog).not.toBeInTheDocument()
})
