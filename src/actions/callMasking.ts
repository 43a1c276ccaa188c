import { RunSettings } from '#/base/BuildSettings'
import { presentWait } from '#/core/navigation/asker'
import { setSessionField, store } from '#/core/store/store'
import { RemoteLogger } from '#/net/reports/RemoteLogger'
import { sendRequest } from '#/platform/http'
import { steadyTime } from '#/platform/phoneClock'
import { Strings } from '#/strings/Strings'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { showErrorToast } from '#/ui/dialogs/toasts'
import { dialCall } from './calls'

// The service by which driver and rider call each other without seeing the other's number.

const TOKEN = '/federated/content/v2/token'

const phones = () =>
  `/federated/content/v2/phones?serviceProviderUuid=${RunSettings.CALL_MASKING_SERVICE_PROVIDER}` +
  `&contentProviderUuid=${RunSettings.CALL_MASKING_CONTENT_PROVIDER}`

const calls = () => `/federated/outbound/v2/realtime?programContentUuid=${RunSettings.CALL_MASKING_PROGRAM}`

const ALREADY_REGISTERED = 'ANumber already exists under this Service Provider.'

/** Milliseconds to wait for an answer. The token for a call may take longer: the driver stops waiting for it before. */
const LONGEST_ANSWER = 15_000
const LONGEST_TOKEN = 60_000
/** Milliseconds after which a token that no call has used is not good any more. */
const LONGEST_KEPT = 120_000

type Reply = { accessToken?: string; message?: string }

/** The service has refused a request, with this reply. */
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
  timeout = LONGEST_ANSWER,
): Promise<Reply> {
  const result = await sendRequest(RunSettings.CALL_MASKING_URL + path, {
    method,
    headers: { 'Content-Type': 'application/json', ...headers },
    body,
    timeout,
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

/** Gets a token for one use of the service. Empty if there is none. */
export async function engageToken(timeout?: number): Promise<string> {
  if (!RunSettings.CALL_MASKING_URL) return ''
  try {
    // The relay adds the secret that belongs to this id. A page could not keep it secret.
    const body = { clientId: RunSettings.CALL_MASKING_CLIENT }
    const { accessToken } = await send('POST', TOKEN, { 'X-Federated-Purpose': 'inform' }, body, timeout)
    return accessToken ?? ''
  } catch (error) {
    console.log('ENGAGE GRANT TOKEN ERROR', error)
    return ''
  }
}

/** The token for the driver's next call. If it comes too late for one press, it serves the next. */
let nextToken: { found: Promise<string>; time: number } | undefined

/** Asks the service to connect the driver with a rider, and then opens the dialler. */
export async function callEnageOnTrip(bNumber: string): Promise<void> {
  const tag = 'ENGAGE PUSH NOTIFICATION API'
  const endWait = ProgressDialog.show()
  const { onOver } = presentWait()
  const tooLong = new Promise<undefined>(resolve => onOver.add(() => resolve(undefined)))
  // Without a token the next press asks anew.
  if (!nextToken || steadyTime() - nextToken.time > LONGEST_KEPT) {
    const found = engageToken(LONGEST_TOKEN).then(token => {
      if (!token && nextToken?.found === found) nextToken = undefined
      return token
    })
    nextToken = { found, time: steadyTime() }
  }
  const token = await Promise.race([nextToken.found, tooLong])
  if (token !== undefined) nextToken = undefined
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
    await Promise.race([send('POST', calls(), withToken(token), call), tooLong])
  } catch (error) {
    logFailure(tag, error)
  }
  endWait()
  dialCall(bNumber)
}

/** Registers the driver's number and name with the service. */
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

/**
 * Removes the driver's number from the service. The number must be written as in an address, with "%2B" for the plus
 * sign.
 */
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
