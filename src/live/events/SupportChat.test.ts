/*
 * Drives the real SupportChat in a browser against a fake chat widget on the window. The first
 * test follows restore ids from the widget to the server and the session while the driver changes;
 * the second covers an open or opening chat with a job. Both share one widget and the one queue of
 * acts inside SupportChat, so the second test begins with the service that the first one loaded.
 */
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { RunSettings } from '#/base/BuildSettings'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { NavigationService } from '#/core/navigation/NavigationService'
import { setSessionField, store } from '#/core/store/store'
import { answerByPath } from '#/testing/answerByPath'
import { mountStack } from '#/testing/mount'
import { openRoutes } from '#/testing/openRoutes'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { SupportChat } from './SupportChat'

/** Replaces the script of the chat service. From its start to its end, it has one user. */
function fakeWidget() {
  // Holds one listener for each event name, so registering again replaces the earlier listener.
  const listeners = new Map<string, (reply?: object) => void>()
  let isStarted = false
  let isOpen = false
  const fcWidget = {
    init: vi.fn(() => {
      isStarted = true
    }),
    isInitialized: () => isStarted,
    on: (event: string, listener: () => void) => listeners.set(event, listener),
    // Lowers both flags before it tells the listener, which therefore finds the widget already
    // stopped.
    destroy() {
      isStarted = false
      isOpen = false
      listeners.get('widget:destroyed')?.()
    },
    user: { clear: vi.fn(async () => {}) },
    open: vi.fn(() => {
      isOpen = true
    }),
    close() {
      isOpen = false
    },
  }
  Object.assign(window, { fcWidget })
  return {
    init: fcWidget.init,
    open: fcWidget.open,
    clear: fcWidget.user.clear,
    isStarted: () => isStarted,
    isOpen: () => isOpen,
    create: (restoreId: string) => listeners.get('user:created')?.({ data: { restoreId } }),
  }
}

/**
 * Replaces the whole user, so a chat_id from the driver before does not carry over.
 */
const signIn = (id: number) => store.dispatch(setSessionField('user', { id }))

Object.assign(RunSettings, { CHAT_URL: 'https://chat.test' })
// Without keys, each act of SupportChat would return before it opens the service.
Object.assign(EditionConfig, { freshchatConfigs: { APP_ID: 'id', APP_KEY: 'key' } })
const widget = fakeWidget()

test('a restore id is saved for its own driver, and a late reply does not change who is signed in', async () => {
  const { sent } = answerByPath({
    'user/1': () => {
      // Driver 2 signs in while the answer for driver 1 is on its way. The second check in
      // keepRestoreId must then drop that answer, or user 1 would overwrite user 2 in the session.
      signIn(2)
      return { user: { id: 1, chat_id: 'first' } }
    },
    'user/2': { user: { id: 2, chat_id: 'second' } },
  })
  const reply = vi.spyOn(Response.prototype, 'text')
  const cover = vi.spyOn(ProgressDialog, 'show')

  signIn(1)
  SupportChat.configureFreshchat()
  SupportChat.configureFreshchat()
  await expect.poll(() => widget.init).toHaveBeenCalledWith(expect.objectContaining({ externalId: '1' }))
  widget.create('first')
  await expect.poll(() => reply).toHaveResolved()
  // The widget still belongs to driver 1, but driver 2 is signed in. The first check in
  // keepRestoreId stops this id, so "late" is not among those sent.
  widget.create('late')

  SupportChat.clearFreshchat()
  SupportChat.configureFreshchat()
  await expect.poll(() => widget.init).toHaveBeenLastCalledWith(expect.objectContaining({ externalId: '2' }))
  widget.create('second')
  await expect.poll(() => store.getState().session.user).toEqual({ id: 2, chat_id: 'second' })
  expect(sent('auth/user').map(({ chat_id }) => chat_id)).toEqual(['first', 'second'])
  expect(widget.init).toHaveBeenCalledTimes(2)
  expect(cover).not.toHaveBeenCalled()
})

test.each([
  ['a request rings', () => NavigationService.push('FoodNewRequest', { body: { id: 1 } })],
  ['a job begins', () => NavigationService.reset('OnTrip')],
])('the chat closes as soon as %s, and does not open later', async (_, cover) => {
  signIn(1)
  await mountStack({})
  SupportChat.showFreshchatConversations()
  await expect.poll(widget.isOpen).toBe(true)
  cover()
  await expect.poll(widget.isOpen).toBe(false)

  NavigationService.closeRequests()
  NavigationService.reset('Home')
  await expect.poll(openRoutes).toEqual(['Home'])
  widget.open.mockClear()
  // The chat of another driver only opens when the service has forgotten the last one.
  const { promise, resolve } = Promise.withResolvers<void>()
  // Holds up the opening, so that the screen changes while the chat is still waiting to be shown.
  widget.clear.mockReturnValueOnce(promise)
  signIn(2)
  SupportChat.showFreshchatConversations()
  cover()
  await expect.element(page.getByText(/FoodNewRequest|OnTrip/)).toBeVisible()
  resolve()
  // Queues behind the held opening. Once the widget has stopped, that opening has had its turn,
  // and the check below cannot pass merely by being early.
  SupportChat.clearFreshchat()
  await expect.poll(widget.isStarted).toBe(false)
  expect(widget.open).not.toHaveBeenCalled()
})
