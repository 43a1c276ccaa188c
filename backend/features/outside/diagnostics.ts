import { gunzipSync } from 'node:zlib'
import { type ApiRequest, plain } from '../../core/http.ts'
import type { Route } from '../../core/Route.ts'
import { noteScreen } from '../../jobs/autopilot.ts'

type LogRecord = { time: number; priority: number; tag: string; attributes: unknown; data: unknown }

const ERROR = 6

/** The title of a report in the desk's log. If it is about a call, the title also names the call. */
function titleOf(tag: string, data: unknown): string {
  const { url } = Object(data)
  return url ? `${tag}: ${url}` : tag
}

/** A list of a minute comes compressed, the last one of a page that closes as it is. */
const recordsIn = ({ body, bytes, headers }: ApiRequest) =>
  (headers['content-encoding'] === 'gzip' && bytes
    ? JSON.parse(gunzipSync(bytes).toString())
    : body) as LogRecord[]

const takeNote = () => plain({ ok: true })

/** The services to which the application reports what it does and what fails. */
export const diagnosticRoutes: Route[] = [
  {
    method: 'POST',
    for: 'anyone',
    path: 'remote_log',
    writesLog: true,
    answer(world, request) {
      for (const { priority, tag, ...details } of recordsIn(request))
        world.log.add('log', titleOf(tag, details.data), details, priority >= ERROR)
      return plain({ ok: true })
    },
  },
  {
    method: 'POST',
    for: 'anyone',
    path: 'error_report',
    writesLog: true,
    answer(world, { params }) {
      const { text, ...details } = JSON.parse(String(params.payload))
      world.log.add('report', text, details, true)
      return plain({ ok: true })
    },
  },
  {
    method: 'POST',
    for: 'anyone',
    path: 'analytics',
    answer(world, { params: { name, params } }) {
      if (name === 'screen_view') noteScreen(world, String(Object(params).screen_name))
      return takeNote()
    },
  },
  { method: 'POST', for: 'anyone', path: 'attribution', answer: takeNote },
]
