import { plain } from '../../core/http.ts'
import type { Route } from '../../core/Route.ts'

/** Stand for public services that tell a phone its network address, and the country of that address. */
export const lookUpRoutes: Route[] = [
  { method: 'GET', for: 'anyone', path: 'ip_echo', answer: () => plain({ ip: '192.0.2.1' }) },
  { method: 'GET', for: 'anyone', path: 'ip_location/json', answer: () => plain({ countryCode: 'US' }) },
]
