import { RunSettings } from '#/base/BuildSettings'
import { setSessionField, store } from '#/core/store/store'
import { RemoteLogger } from '#/net/reports/RemoteLogger'
import { sendRequest } from '#/platform/http'
import { Strings } from '#/strings/Strings'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { showErrorToast } from '#/ui/dialogs/toasts'
import { dialCall } from './calls'

// The service through which driver and rider call each other without seeing the other's number.

const TOKEN = '/federated/content/v2/token'

const phones = () =>
  `/federated/content/v2/phones?serviceProviderUuid=${RunSettings.CALL_MASKING_SERVICE_PROVIDER}` +
  `&contentProviderUuid=${RunSettings.CALL_MASKING_CONTENT_PROVIDER}`

const calls = () => `/federated/outbound/v2/realtime?programContentUuid=${RunSettings.CALL_MASKING_PROGRAM}`

const ALREADY_REGISTERED = 'ANumber already exists under this Service Provider.'

/** Milliseconds. While a call is being connected, the spinner keeps the driver from his trip. */
const LONGEST_ANSWER = 15_000

type Reply = { accessToken?: string; message?: string }

/** What the service answers to a call that it refuses. */
class Refusal extends Error {
  constructor(readonly reply: Reply) {
    super(reply.message)
  }
}

function readReply(text: string): Reply {
  try {
    return JSON.parse(text) ?? {}
  } catch {
    return {}
  }
}

async function send(
  method: string,
  path: string,
  headers: Record<string, string>,
  body?: object,
): Promise<Reply> {
  const result = await sendRequest(RunSettings.CALL_MASKING_URL + path, {
    method,
    headers: { 'Content-Type': 'application/json', ...headers },
    body,
    timeout: LONGEST_ANSWER,
    signal: new AbortController().signal,
  })
  if (result.outcome !== 'reply') throw new Error(`The masking service gave no reply: ${result.outcome}`)
  const reply = readReply(result.text)
  if (result.status >= 300) throw new Refusal(reply)
  return reply
}

const withToken = (token: string) => ({ Authorization: `Bearer ${token}` })

function logFailure(tag: string, error: unknown): void {
  RemoteLogger.e(tag, { errorMsg: String(error) })
  if (error instanceof Refusal) RemoteLogger.i(tag, error.reply)
}

const setRegistered = (isRegistered: boolean) =>
  store.dispatch(setSessionField('is_engage_registered', isRegistered))

/** Opens the service for one use; empty when it stays closed. */
export async function engageToken(): Promise<string> {
  if (!RunSettings.CALL_MASKING_URL) return ''
  try {
    // The secret that belongs to the id is added on the way: a page could not keep it.
    const body = { clientId: RunSettings.CALL_MASKING_CLIENT }
    const { accessToken } = await send('POST', TOKEN, { 'X-Federated-Purpose': 'inform' }, body)
    return accessToken ?? ''
  } catch (error) {
    console.log('ENGAGE GRANT TOKEN ERROR', error)
    return ''
  }
}

/** Has the service connect the driver with a rider, then dials. */
export async function callEnageOnTrip(bNumber: string): Promise<void> {
  const tag = 'ENGAGE PUSH NOTIFICATION API'
  const endWait = ProgressDialog.show()
  const token = await engageToken()
  if (!token) {
    endWait()
    return showErrorToast(Strings.call_not_possible)
  }

  const { dial_code = '', phone_number = '' } = store.getState().session.user ?? {}
  const call = {
    bNumber,
    ttlSeconds: 3600,
    maxWaitDuration: 10,
    keepAfterCall: false,
    customData: { MY_VAR: 'Customer service calling' },
    aNumbers: [dial_code + phone_number],
  }
  RemoteLogger.i(tag, call)
  try {
    await send('POST', calls(), withToken(token), call)
  } catch (error) {
    logFailure(tag, error)
  }
  endWait()
  dialCall(bNumber)
}

/** Makes the driver's number known to the service, under his name. */
export async function registerBusinessNumberToEngage(phoneNumber: string, nickname: string): Promise<void> {
  const tag = 'ENGAGE REGISTER DRIVER NUMBER API'
  const token = await engageToken()
  if (!token) return

  const driver = { phoneNumber, nickname }
  RemoteLogger.i(tag, driver)
  try {
    const { message } = await send('POST', phones(), withToken(token), driver)
    if (message !== 'Success') return
    RemoteLogger.i(tag, { message })
    setRegistered(true)
  } catch (error) {
    RemoteLogger.e(tag, error instanceof Refusal ? error.reply : { errorMsg: String(error) })
    if (error instanceof Refusal && error.reply.message === ALREADY_REGISTERED) setRegistered(true)
  }
}

/** Takes the driver's number from the service. It is given as an address has it, with "%2B" for the plus sign. */
export async function deleteBusinessNumberToEngage(number: string): Promise<void> {
  const token = await engageToken()
  try {
    if (token) await send('DELETE', `${phones()}&businessPhoneNumber=${number}`, withToken(token))
  } catch (error) {
    logFailure('ENGAGE DELETE DRIVER NUMBER API', error)
  }
  // If the number could not be removed, the next sign-in finds it still registered.
  setRegistered(false)
}
