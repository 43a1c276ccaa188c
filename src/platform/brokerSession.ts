import type { MqttClient } from 'mqtt'
import { RunSettings } from '#/base/BuildSettings'
import { isSidelined } from './pageLock'
import { socketAddress } from './siteAddress'
import { keepNote, readNote } from './siteNotes'

// While a phone is offline, the broker keeps the messages for its driver. It keeps them under the client name with
// which the phone last connected, until a client of that name connects and asks for a clean session.

const NOTE = 'broker sessions'

/** The connections that are open only to have the broker forget an old client name. */
const farewells = new Set<MqttClient>()

type Names = {
  inbox?: string
  /** The client name under which the broker keeps the messages for that inbox. */
  name?: string
  /** Client names no longer in use, for which the broker may still keep messages. */
  over: string[]
}

function readNames(): Names {
  try {
    return { over: [], ...JSON.parse(readNote(NOTE) ?? '') }
  } catch {
    return { over: [] }
  }
}

const keepNames = (names: Names) => keepNote(NOTE, JSON.stringify(names))

export const brokerAddress = (): string => socketAddress(RunSettings.MQTT_URL || 'mqtt')

/** Has the broker forget a client name. For that, the phone must connect once more under that name. */
async function forget(name: string): Promise<void> {
  const { connect } = await import('mqtt')
  const link = connect(brokerAddress(), {
    clientId: name,
    username: RunSettings.MQTT_USERNAME,
    password: RunSettings.MQTT_PASSWORD,
    clean: true,
    reconnectPeriod: 0,
  })
  farewells.add(link)
  link.on('close', () => farewells.delete(link))
  link.on('connect', () => {
    const { over, ...current } = readNames()
    keepNames({ ...current, over: over.filter(each => each !== name) })
    link.end()
  })
  link.on('error', error => console.log('The broker may still keep messages', error))
}

/**
 * Has the broker forget all client names that are no longer in use. If that fails for a name, it is tried again when
 * the driver's next link is up.
 */
export function forgetOldSessions(): void {
  for (const name of readNames().over)
    forget(name).catch(error => console.log('The broker may still keep messages', error))
}

/** Moves the present client name to those no longer in use, so that the broker is told to forget it. */
function retireName({ name, over }: Names): Names {
  return { over: name ? [...over, name] : over }
}

/** Whether the broker may have kept messages for this inbox, because the phone has connected for it before. */
export const isSessionKept = (inbox: string): boolean => readNames().inbox === inbox

/**
 * The client name with which to connect: the one last used for this inbox, so that the broker hands over what it has
 * kept. `newName` if there is none, or if the driver has ended that session.
 */
export function sessionName(inbox: string, newName: string): string {
  const kept = readNames()
  const names = kept.inbox === inbox ? kept : { ...retireName(kept), inbox, name: newName }
  keepNames(names)
  // End these connections at once. The browser opens only one socket at a time to the same address, and the driver's
  // own link must not wait for them.
  for (const farewell of farewells) farewell.end(true)
  return names.name ?? newName
}

/** Has the broker keep no more messages for the driver, because he stops working on this phone. */
export function endBrokerSession(): void {
  const names = readNames()
  if (isSidelined() || !names.name) return
  keepNames(retireName(names))
  forgetOldSessions()
}
