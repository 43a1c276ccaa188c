/*
 * Brings a page to the state of a driver who is already signed in, without the sign-in screens,
 * and can end his session on the server. The session comes from direct calls to the platform, is
 * written encrypted into IndexedDB from inside the page, and is then left for the application to
 * find when it loads. Both ways close the application before they change anything and load it
 * again afterwards.
 */
import type { Page } from 'playwright'
import type { SessionRecord } from '#/core/store/SessionRecord'
import type { DriverRow } from '../backend/desk/driverRows'
import { type Desk, expect } from './journey'
import { caller, openSession } from './platformCalls'
import { acknowledge, closeApplication, home } from './steps'

/** Runs in the page: stores a session as the application does. */
async function storeSession(session: Partial<SessionRecord>): Promise<void> {
  // The browser gets only the source of this function, so all its names have to stand inside it.
  // NAME is both the database and the place of the key in its store. ENTRY is the place of the
  // record and is also bound to the cipher as additional data, so the record can be decrypted only
  // with that same text.
  const NAME = 'sealed-storage'
  const ENTRY = 'session'
  const request = indexedDB.open(NAME, 1)
  // This runs only if the database doesn't exist yet or is older than version 1. Otherwise both
  // stores are expected to be there.
  request.onupgradeneeded = () => {
    for (const store of ['keys', 'entries']) request.result.createObjectStore(store)
  }
  await new Promise((done, fail) => Object.assign(request, { onsuccess: done, onerror: fail }))
  const key = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt'])
  const iv = crypto.getRandomValues(new Uint8Array(12))
  const toBytes = (text: string) => new TextEncoder().encode(text)
  const cipher = { name: 'AES-GCM', iv, additionalData: toBytes(ENTRY) }
  const sealed = await crypto.subtle.encrypt(cipher, key, toBytes(JSON.stringify({ session })))
  // An IndexedDB transaction commits by itself once it has no request left to wait for. It is
  // therefore opened after the last await of the encryption, and key and record are put together,
  // so that neither is stored without the other.
  const writing = request.result.transaction(['keys', 'entries'], 'readwrite')
  writing.objectStore('keys').put(key, NAME)
  writing.objectStore('entries').put({ revision: Date.now(), iv, sealed }, ENTRY)
  await new Promise((done, fail) => Object.assign(writing, { oncomplete: done, onabort: fail }))
  request.result.close()
}

/** Opens the application on a phone on which the driver has signed in on an earlier day. */
export async function openSignedIn(page: Page, driver: DriverRow): Promise<void> {
  const ask = caller(page.request)
  const { user, headers } = await openSession(ask, driver)
  const { company_details } = (await ask('GET', `v3.2/base/company/${user.company_id}`, { headers })).answer
  await closeApplication(page)
  await page.evaluate(storeSession, {
    token: headers.authorization,
    user,
    company: company_details,
    is_logged_in: true,
    last_driver_id: user.id,
    isPermissionAsked: true,
    walkthrough_homeSelection: true,
    walkthrough_online: true,
    language: { id: 1, name: 'English', keyword: 'en' },
  })
  await page.goto('/')
  await expect(home(page)).toBeVisible()
}

export const SESSION_EXPIRED = 'Your session has been expired, Please relogin !'

/** The server ends the session while the application is closed, and the driver reads of it as he opens it again. */
export async function endSession(page: Page, desk: Desk): Promise<void> {
  await closeApplication(page)
  await desk.do('end-sessions')
  await page.goto('/')
  await acknowledge(page, SESSION_EXPIRED)
}
