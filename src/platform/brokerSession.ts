import { RunSettings } from '#/base/BuildSettings'
import { isSidelined } from './pageLock'
import { socketAddress } from './siteAddress'
import { keepNote, readNote } from './siteNotes'

// While a phone is offline, the broker keeps the messages for its driver. It keeps them under the client name with which
// the phone last connected, until a client of that name connects and asks for a clean session.

const NOTE = 'broker sessions'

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

async function forget(name: string): Promise<void> {
  const { connect } = await import('mqtt')
  const link = connect(brokerAddress(), {
    clientId: name,
    username: RunSettings.MQTT_USERNAME,
    password: RunSettings.MQTT_PASSWORD,
    clean: true,
    reconnectPeriod: 0,
  })
  link.on('connect', () => {
    const { over, ...current } = readNames()
    keepNames({ ...current, over: over.filter(each => each !== name) })
    link.end()
  })
  link.on('error', error => console.log('The broker may still keep messages', error))
}

/** A name for which the broker cannot be reached is tried again at the next connection. */
function forgetOld({ over }: Names): void {
  for (const name of over)
    forget(name).catch(error => console.log('The broker may still keep messages', error))
}

function close({ name, over }: Names): Names {
  return { over: name ? [...over, name] : over }
}

/**
 * The client name with which to connect: the one last used for this inbox, so that the broker hands over what it has
 * kept. `newName` if there is none, or if the driver has ended that session.
 */
export function sessionName(inbox: string, newName: string): string {
  const kept = readNames()
  const names = kept.inbox === inbox ? kept : { ...close(kept), inbox, name: newName }
  keepNames(names)
  forgetOld(names)
  return names.name ?? newName
}

/** Has the broker keep no more messages for the driver, because he stops working on this phone. */
export function endBrokerSession(): void {
  const names = readNames()
  if (isSidelined() || !names.name) return
  const closed = close(names)
  keepNames(closed)
  forgetOld(closed)
}
