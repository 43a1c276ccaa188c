import { accountRoutes } from './account.ts'
import { areaRoutes } from './areas.ts'
import { carRoutes } from './car.ts'
import { companyRoutes } from './company.ts'
import { diagnosticRoutes } from './diagnostics.ts'
import { incentiveRoutes } from './incentives.ts'
import { lookUpRoutes } from './lookUps.ts'
import { pushRoutes } from './push.ts'
import { queueRoutes } from './queues.ts'
import type { Route } from './Route.ts'
import { riderRoutes } from './riders.ts'
import { savedPlaceRoutes } from './savedPlaces.ts'
import { signInRoutes } from './signIn.ts'
import { taxiFareRoutes } from './taxiFares.ts'
import { townRoutes } from './townRoutes.ts'
import { tripRoutes } from './tripRoutes.ts'
import { vehicleRoutes } from './vehicles.ts'
import { workRoutes } from './work.ts'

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
