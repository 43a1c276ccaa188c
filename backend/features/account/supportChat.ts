/*
 * Plays a support chat between the application's users and the desk. The application registers a
 * user with the chat keys and gets a restore id and the address of a page; that page fetches the
 * lines every second and posts new ones. The desk action adds the answers, and the panel shows all
 * conversations. They share one map for each world, kept by external id, while the chat routes
 * search it by restore id.
 */
import { randomUUID } from 'node:crypto'
import type { DeskAction } from '../../core/DeskAction.ts'
import type { Panel } from '../../core/Feature.ts'
import { type ApiRequest, file, plain, problem, type Reply } from '../../core/http.ts'
import { otherOrigin } from '../../core/origins.ts'
import { sendPush } from '../../core/push.ts'
import type { Route } from '../../core/Route.ts'
import { perWorld, type World } from '../../core/World.ts'

type Conversation = {
  restoreId: string
  name: string
  pushToken?: unknown
  /**
   * The oldest line comes first, and isOwn marks those that the user wrote. Lines may only be
   * appended: the page counts what it has drawn and would miss a line that is inserted or
   * replaced.
   */
  lines: { isOwn: boolean; text: string }[]
}

/** The conversations, by the ids under which the application names its users. */
const conversationsIn = perWorld(() => new Map<string, Conversation>())

/**
 * Both GET and POST return the whole list, and draw skips as many lines as it already shows: with
 * 3 drawn and 5 received, it adds the last 2. It counts after the answer has arrived, so
 * overlapping calls do not draw a line twice. Texts go in as textContent, never as markup. The
 * next look is scheduled only when the last has ended, even if it failed.
 */
const PAGE = `<!doctype html><html lang="en"><meta name="viewport" content="width=device-width"><title>Support</title>
<style>
  body { display: flex; flex-direction: column; height: 100vh; margin: 0; font: 16px/1.4 sans-serif; color: #212121 }
  main { flex: 1; display: flex; flex-direction: column; gap: 8px; padding: 16px; overflow: auto }
  p { align-self: start; max-width: 75%; margin: 0; padding: 10px 14px; border-radius: 16px; background: #eee }
  .own { align-self: end; color: white; background: #263238 }
  form { display: flex; gap: 8px; padding: 12px; border-top: 1px solid #ddd }
  input { flex: 1; min-width: 0 }
  input, button { padding: 12px; font: inherit }
</style>
<main role="log"></main>
<form><input aria-label="Message" placeholder="Message" required><button>Send</button></form>
<script>
  const [log, form, input] = document.querySelectorAll('main, form, input')
  async function draw(request) {
    const lines = await (await fetch(location.pathname + '/lines', request)).json()
    for (const { isOwn, text } of lines.slice(log.children.length)) {
      log.append(Object.assign(document.createElement('p'), { textContent: text, className: isOwn ? 'own' : '' }))
      log.lastChild.scrollIntoView()
    }
  }
  form.onsubmit = async event => {
    event.preventDefault()
    await draw({ method: 'POST', body: new URLSearchParams({ text: input.value }) })
    input.value = ''
  }
  const look = () => draw().catch(() => {}).then(() => setTimeout(look, 1000))
  look()
</script>`

/** Answers for the conversation with this restore id. Anyone who knows the id can read it and write to it. */
const inConversation =
  (answer: (conversation: Conversation, request: ApiRequest) => Reply) =>
  (world: World, request: ApiRequest) => {
    // The map is kept by external id, so finding a restore id means going through the values.
    const found = [...conversationsIn(world).values()].find(
      ({ restoreId }) => restoreId === request.params.restore_id,
    )
    return found ? answer(found, request) : problem(403, 'There is no such conversation')
  }

const chat = 'support/chat/:restore_id'

/** Stands for the support-chat service. It has its own keys, and knows nothing of the platform's. */
export const supportRoutes: Route[] = [
  {
    method: 'POST',
    for: 'anyone',
    path: 'support/users',
    needs: ['APP_ID', 'APP_KEY', 'externalId'],
    answer(world, request) {
      const { APP_ID, APP_KEY, externalId, firstName = '', pushToken } = request.params
      const { CHAT_APP_ID, CHAT_APP_KEY } = world.build.settings
      // A missing key is refused before the comparison, so that a world without CHAT_APP_KEY lets
      // nobody in.
      if (!APP_KEY || APP_ID !== CHAT_APP_ID || APP_KEY !== CHAT_APP_KEY) return problem(403, 'Unknown keys')
      // A user who registers again gets his old conversation back, with the same restore id and
      // lines. The name and the greeting come from the first registration.
      const conversation = conversationsIn(world).get(String(externalId)) ?? {
        restoreId: randomUUID(),
        name: String(firstName),
        lines: [{ isOwn: false, text: `Hello ${firstName}, how can we help?` }],
      }
      // Each registration replaces the token. One without a token removes it, and the user gets no
      // more pushes.
      conversation.pushToken = pushToken
      conversationsIn(world).set(String(externalId), conversation)
      const { restoreId } = conversation
      return plain({ restoreId, page: `${otherOrigin(world, request)}/api/support/chat/${restoreId}` })
    },
  },
  { method: 'GET', for: 'anyone', path: chat, answer: inConversation(() => file('text/html', PAGE)) },
  {
    method: 'GET',
    for: 'anyone',
    path: `${chat}/lines`,
    // This call comes every second, and would fill the desk's log.
    writesLog: true,
    answer: inConversation(({ lines }) => plain(lines)),
  },
  {
    method: 'POST',
    for: 'anyone',
    path: `${chat}/lines`,
    needs: ['text'],
    answer: inConversation(({ lines }, { params }) => {
      lines.push({ isOwn: true, text: String(params.text) })
      return plain(lines)
    }),
  },
]

export const answerSupportChat: DeskAction = {
  name: 'support-answer',
  label: 'Answer in the support chat',
  // A map keeps the order of insertion, and setting an existing key does not move it. The proposal
  // is therefore the user who registered last for the first time, not the one who wrote last.
  fields: world => ({
    driver: [...conversationsIn(world).keys()].at(-1) ?? '',
    text: 'We are looking into it.',
  }),
  hindrance: world => (conversationsIn(world).size > 0 ? undefined : 'No driver has the support chat'),
  run(world, { driver = '', text = '' }) {
    const conversation = conversationsIn(world).get(driver)
    // The id can be typed freely at the desk, so it may fit no conversation.
    if (!conversation) throw new Error(`Driver ${driver} has no conversation`)
    conversation.lines.push({ isOwn: false, text })
    // The token only decides whether a push is sent. The line is stored in any case, and an open
    // page shows it at its next look.
    if (conversation.pushToken) sendPush(world, { source: 'support_chat', title: 'Support', message: text })
  },
}

export const supportPanel: Panel = {
  title: 'Support chat',
  columns: ['Driver', 'Who writes', 'Text'],
  // Lines have no time, so they are grouped by conversation instead of mixed by date.
  rows: world =>
    [...conversationsIn(world).values()].flatMap(({ name, lines }) =>
      lines.map(({ isOwn, text }) => [name, isOwn ? name : 'Support', text]),
    ),
}
