import { setTimeout as wait } from 'node:timers/promises'
import type { DeskAction } from './DeskAction.ts'
import { type ApiRequest, plain, problem, type Reply, refusal, success } from './http.ts'
import type { World } from './World.ts'
import { perWorld } from './World.ts'

type Fields = Record<string, string>
type Disturbance = { callsLeft: number; fields: Fields }

/** The disturbances by the part of the path to which they apply. "" applies to every call to the platform. */
const disturbancesIn = perWorld(() => new Map<string, Disturbance>())

const answers: Record<string, (fields: Fields) => Reply | Promise<never> | undefined> = {
  refusal: ({ message = '', code }) => refusal(message, Number(code)),
  'no data': () => success(null),
  maintenance: ({ message }) => plain({ status: 0, message, under_maintainance: 'Y' }),
  'HTTP 401': ({ message = '' }) => problem(401, message),
  'HTTP 500': ({ message = '' }) => problem(500, message),
  'HTTP 503': ({ message = '' }) => problem(503, message),
  'no answer': () => new Promise(() => {}),
  'as usual': () => undefined,
}

/** Whether the call is for the platform. The other services, such as the map, are served from the same address here. */
export const isForPlatform = ({ path }: Pick<ApiRequest, 'path'>) => path.startsWith('/api/v3')

const isFor = (part: string, path: string) => (part ? path.includes(part) : isForPlatform({ path }))

/** Replaces or delays the answer to a call, if the desk has asked for that. */
export async function disturb(world: World, { path }: ApiRequest): Promise<Reply | undefined> {
  const disturbances = disturbancesIn(world)
  const found = [...disturbances].find(([part, { callsLeft }]) => callsLeft > 0 && isFor(part, path))
  if (!found) return undefined
  const [, disturbance] = found
  disturbance.callsLeft--
  const { fields } = disturbance
  await wait(Number(fields.seconds) * 1000)
  return answers[fields.answer ?? '']?.(fields)
}

export const disturbanceActions: DeskAction[] = [
  {
    name: 'disturb',
    label: 'Disturb the next calls',
    fields: () => ({
      answer: 'refusal',
      message: 'Not now',
      code: '',
      seconds: '0',
      calls: '1',
      path: '',
    }),
    labels: { seconds: 'after seconds', calls: 'calls', path: 'only for the path' },
    choices: { answer: Object.keys(answers) },
    run(world, fields) {
      const disturbances = disturbancesIn(world)
      disturbances.set(fields.path ?? '', { callsLeft: Number(fields.calls), fields })
    },
  },
]
