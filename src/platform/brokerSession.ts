import { RunSettings } from '#/base/BuildSettings'
import { isSidelined } from './pageLock'
import { socketAddress } from './siteAddress'
import { keepNote, readNote } from './siteNotes'

// While a phone is out of reach, the broker keeps what comes to its driver, under the name by which the phone has linked
// itself. It does so until somebody of that name says that he wants nothing kept any more.

const NOTE = 'broker sessions'

type Names = {
  inbox?: string
  /** Under which the broker keeps what comes to that inbox. */
  name?: string
  /** Those that the broker has yet to forget. */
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

/** What finds no way to the broker is tried again with the next link. */
function forgetOld({ over }: Names): void {
  for (const name of over)
    forget(name).catch(error => console.log('The broker may still keep messages', error))
}

function close({ name, over }: Names): Names {
  return { over: name ? [...over, name] : over }
}

/** The name under which to link an inbox: that of its last link, unless the driver has ended it, else the new one. */
export function sessionName(inbox: string, newName: string): string {
  const kept = readNames()
  const names = kept.inbox === inbox ? kept : { ...close(kept), inbox, name: newName }
  keepNames(names)
  forgetOld(names)
  return names.name ?? newName
}

/** The driver stops working on this phone: nothing is kept for him any more. */
export function endBrokerSession(): void {
  const names = readNames()
  if (isSidelined() || !names.name) return
  const closed = close(names)
  keepNames(closed)
  forgetOld(closed)
}
