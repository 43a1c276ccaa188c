import { createRoot, type Root } from 'react-dom/client'
import { Modal, Pressable, StyleSheet, Text, View } from 'react-native'
import { sendRequest } from '#/platform/http'
import { cancel, show } from '#/platform/localNotifications'
import { WebView } from '#/platform/WebView'
import type { ChatKeys, ChatService, OnRestoreId } from './ChatService'

type Props = { title: string; uri: string; onClose: () => void }

const Conversation = ({ title, uri, onClose }: Props) => (
  <Modal visible aria-label={title} onRequestClose={onClose}>
    <View style={styles.bar}>
      <Text role="heading" style={styles.text}>
        {title}
      </Text>
      <Pressable role="button" style={styles.close} onPress={onClose}>
        <Text style={styles.text}>Close</Text>
      </Pressable>
    </View>
    <WebView title={title} source={{ uri }} />
  </Modal>
)

/** The id of the notification about an answer. No channel has this id, so only the phone's own sound is heard. */
const ANSWER = 'support-chat'

/** A chat for development: a person answers at the desk page of the local back end, which also serves the chat's page. */
export function deskChat(address: string, keys: ChatKeys, onRestoreId: OnRestoreId): ChatService {
  let page: string | undefined
  let shown: Root | undefined

  function close(): void {
    shown?.unmount()
    shown = undefined
  }

  return {
    async identify(user) {
      const { signal } = new AbortController()
      const request = { method: 'post', headers: {}, body: { ...keys, ...user }, timeout: 15_000, signal }
      const reply = await sendRequest(`${address}/users`, request)
      if (reply.outcome !== 'reply' || reply.status !== 200) throw new Error('The desk took no user')
      const known: { restoreId: string; page: string } = JSON.parse(reply.text)
      page = known.page
      if (known.restoreId !== user.restoreId) onRestoreId(known.restoreId, user.externalId)
    },
    async show(topic) {
      if (!page) throw new Error('Nobody is known to the desk')
      shown ??= createRoot(document.createElement('div'))
      shown.render(<Conversation title={topic ?? 'Support'} uri={page} onClose={close} />)
      cancel(ANSWER)
    },
    close,
    async announce({ data = {} }) {
      // The open conversation shows the answer itself.
      if (!shown)
        show({ id: ANSWER, channelId: ANSWER, title: data.title, message: data.message ?? '', data })
    },
    async reset() {
      page = undefined
      close()
    },
  }
}

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingStart: 16,
    backgroundColor: '#263238',
  },
  close: { padding: 16 },
  text: { color: 'white', fontSize: 17 },
})
