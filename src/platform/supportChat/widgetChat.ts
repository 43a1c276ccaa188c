import { isCovered, onCoverChange } from '#/platform/cover'
import type { ChatKeys, ChatService, OnRestoreId } from './ChatService'

type UserReply = { data?: { restoreId?: string } }

/** The part that we use of the object that the service's script puts on `window`. */
type Widget = {
  init(options: object): void
  isInitialized(): boolean
  on(event: 'user:created', listener: (reply: UserReply) => void): void
  on(event: 'widget:destroyed', listener: () => void): void
  open(topic?: { name: string }): void
  close(): void
  destroy(): void
  user: { clear(): Promise<unknown> }
}

const widgetOnPage = () => (window as { fcWidget?: Widget }).fcWidget

async function loadWidget(host: string): Promise<Widget> {
  if (!widgetOnPage()) {
    await new Promise((onload, onerror) => {
      const src = new URL('/js/widget.js', host).href
      document.head.append(Object.assign(document.createElement('script'), { src, onload, onerror }))
    })
  }
  const widget = widgetOnPage()
  if (!widget) throw new Error('The script of the support chat brought no widget')
  return widget
}

/**
 * The service's own web widget. To change the user it must be destroyed and started again. It sends no push messages
 * through the application.
 */
export async function widgetChat(
  host: string,
  keys: ChatKeys,
  onRestoreId: OnRestoreId,
): Promise<ChatService> {
  const widget = await loadWidget(host)
  let current: string | undefined

  function close(): void {
    if (widget.isInitialized()) widget.close()
  }

  // The widget lies above everything in the page, so it would hide a request. It keeps what the driver has typed.
  onCoverChange(() => {
    if (isCovered()) close()
  })

  async function reset(): Promise<void> {
    current = undefined
    if (!widget.isInitialized()) return
    // The widget rejects this for a user who has never written anything.
    await widget.user.clear().catch(() => {})
    await new Promise<void>(resolve => {
      widget.on('widget:destroyed', resolve)
      widget.destroy()
    })
  }

  return {
    async identify({ properties, pushToken: _pushToken, ...user }) {
      if (current === user.externalId) return
      await reset()
      current = user.externalId
      const config = { headerProperty: { hideChatButton: true } }
      widget.init({ token: keys.APP_ID, host, ...user, meta: properties, config })
      widget.on('user:created', ({ data }) => {
        if (data?.restoreId && current === user.externalId) onRestoreId(data.restoreId, current)
      })
    },
    async show(topic) {
      if (!isCovered()) widget.open(topic ? { name: topic } : undefined)
    },
    close,
    async announce() {},
    reset,
  }
}
