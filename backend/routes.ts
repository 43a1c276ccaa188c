import { accountRoutes } from './account.ts'
import { carRoutes } from './car.ts'
import { companyRoutes } from './company.ts'
import { diagnosticRoutes } from './diagnostics.ts'
import { lookUpRoutes } from './lookUps.ts'
import { pushRoutes } from './push.ts'
import type { Route } from './Route.ts'
import { signInRoutes } from './signIn.ts'
import { townRoutes } from './townRoutes.ts'

const routes: Route[] = [
  ...signInRoutes,
  ...accountRoutes,
  ...companyRoutes,
  ...diagnosticRoutes,
  ...lookUpRoutes,
  ...pushRoutes,
  ...townRoutes,
  ...carRoutes,
]

const table = routes.map(route => ({
  route,
  pattern: new RegExp(`^/api/${route.path.replaceAll('.', '\\.').replace(/:(\w+)/g, '(?<$1>[^/]+)')}$`),
}))

/** The route that serves a call, with the pieces of the path that it names. */
export function findRoute(method: string, path: string) {
  for (const { route, pattern } of table) {
    const match = route.method === method && pattern.exec(path)
    if (match) return { route, ids: { ...match.groups } }
  }
  return undefined
}
