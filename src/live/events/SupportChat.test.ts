import { expect, test, vi } from 'vitest'
import { RunSettings } from '#/base/BuildSettings'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { setSessionField, store } from '#/core/store/store'
import { answerByPath } from '#/testing/answerByPath'
import { SupportChat } from './SupportChat'

/** Stands for the service's script, which knows one user between its start and its end. */
function fakeWidget() {
  const listeners = new Map<string, (reply?: object) => void>()
  let isStarted = false
  const fcWidget = {
    init: vi.fn(() => {
      isStarted = true
    }),
    isInitialized: () => isStarted,
    on: (event: string, listener: () => void) => listeners.set(event, listener),
    destroy() {
      isStarted = false
      listeners.get('widget:destroyed')?.()
    },
    user: { clear: async () => {} },
  }
  Object.assign(window, { fcWidget })
  return {
    init: fcWidget.init,
    create: (restoreId: string) => listeners.get('user:created')?.({ data: { restoreId } }),
  }
}

const signIn = (id: number) => store.dispatch(setSessionField('user', { id }))

test('a restore id goes to its own driver, and a late reply makes nobody else the user', async () => {
  Object.assign(RunSettings, { CHAT_URL: 'https://chat.test' })
  Object.assign(EditionConfig, { freshchatConfigs: { APP_ID: 'id', APP_KEY: 'key' } })
  const widget = fakeWidget()
  const { sent } = answerByPath({
    'user/1': () => {
      signIn(2)
      return { user: { id: 1, chat_id: 'first' } }
    },
    'user/2': { user: { id: 2, chat_id: 'second' } },
  })
  const reply = vi.spyOn(Response.prototype, 'text')

  signIn(1)
  SupportChat.configureFreshchat()
  SupportChat.configureFreshchat()
  await expect.poll(() => widget.init).toHaveBeenCalledWith(expect.objectContaining({ externalId: '1' }))
  widget.create('first')
  await expect.poll(() => reply).toHaveResolved()
  widget.create('late')

  SupportChat.clearFreshchat()
  SupportChat.configureFreshchat()
  await expect.poll(() => widget.init).toHaveBeenLastCalledWith(expect.objectContaining({ externalId: '2' }))
  widget.create('second')
  await expect.poll(() => store.getState().session.user).toEqual({ id: 2, chat_id: 'second' })
  expect(sent('auth/user').map(({ chat_id }) => chat_id)).toEqual(['first', 'second'])
  expect(widget.init).toHaveBeenCalledTimes(2)
})
