import { accountRoutes } from './core/account.ts'
import { areaRoutes } from './core/areas.ts'
import { carRoutes } from './core/car.ts'
import { companyRoutes } from './core/company.ts'
import { pushRoutes } from './core/push.ts'
import type { Route } from './core/Route.ts'
import { vehicleRoutes } from './core/vehicles.ts'
import { signInRoutes } from './features/auth/signIn.ts'
import { incentiveRoutes } from './features/earnings/incentives.ts'
import { queueRoutes } from './features/home/queues.ts'
import { savedPlaceRoutes } from './features/home/savedPlaces.ts'
import { workRoutes } from './features/home/work.ts'
import { diagnosticRoutes } from './features/outside/diagnostics.ts'
import { lookUpRoutes } from './features/outside/lookUps.ts'
import { townRoutes } from './features/outside/townRoutes.ts'
import { taxiFareRoutes } from './features/taxi/taxiFares.ts'
import { tripRoutes } from './features/taxi/tripRoutes.ts'
import { riderRoutes } from './jobs/riders.ts'

const routes: Route[] = [
  ...signInRoutes,
  ...accountRoutes,
  ...workRoutes,
  ...vehicleRoutes,
  ...queueRoutes,
  ...areaRoutes,
  ...savedPlaceRoutes,
  ...incentiveRoutes,
  ...companyRoutes,
  ...diagnosticRoutes,
  ...lookUpRoutes,
  ...pushRoutes,
  ...townRoutes,
  ...carRoutes,
  ...riderRoutes,
  ...taxiFareRoutes,
  ...tripRoutes,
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
