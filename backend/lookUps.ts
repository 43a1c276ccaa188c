import { plain } from './http.ts'
import type { Route } from './Route.ts'

/** The public services that know the address from which a phone calls: here one that nobody has. */
export const lookUpRoutes: Route[] = [
  { method: 'GET', path: 'ip_echo', answer: () => plain({ ip: '203.0.113.7' }) },
  { method: 'GET', path: 'ip_location/json', answer: () => plain({ countryCode: 'US' }) },
]
