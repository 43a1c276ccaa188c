import type { Route } from './Route.ts'

const addressOf = ({ path }: Route) => (path.startsWith('/') ? path : `/api/${path}`)

const patternOf = (address: string) =>
  new RegExp(
    `^${address
      .replaceAll('.', '\\.')
      .replace(/:(\w+)/g, '(?<$1>[^/]+)')
      .replace(/\*(\w+)$/, '(?<$1>.+)')}$`,
  )

/**
 * Gives a digit for each piece of a path, the lowest for a fixed piece. If two paths fit a call, the one with the lower
 * text wins.
 */
const loosenessOf = (address: string) =>
  address
    .split('/')
    .map(piece => (piece.startsWith('*') ? 2 : Number(piece.startsWith(':'))))
    .join('')

/** Makes a function that finds the route for a call, together with the pieces of the path that the route names. */
export function routeTable(routes: Route[]) {
  const calls = routes.map(route => `${route.method} ${addressOf(route).replace(/([:*])\w+/g, '$1')}`)
  const twice = calls.find((call, index) => calls.indexOf(call) !== index)
  if (twice) throw new Error(`Two routes answer ${twice}`)

  const table = routes
    .map(route => ({ route, pattern: patternOf(addressOf(route)), looseness: loosenessOf(addressOf(route)) }))
    .sort((a, b) => a.looseness.localeCompare(b.looseness))
  return (method: string, path: string) => {
    for (const { route, pattern } of table) {
      const match = route.method === method && pattern.exec(path)
      if (match) return { route, ids: { ...match.groups } }
    }
    return undefined
  }
}
