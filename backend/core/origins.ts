import type { ApiRequest } from './http.ts'
import type { World } from './World.ts'

/**
 * Browsers take every name below "localhost" for this machine. The application's cookie is not sent there, so the name
 * itself tells the world.
 */
const ELSEWHERE = /^([\w-]+)\.elsewhere\.localhost(:\d+)?$/

/** The world that the host of such a page names. Nothing if the host is the application's own. */
export const worldElsewhere = (host = ''): string | undefined => ELSEWHERE.exec(host)?.[1]

const portOf = ({ headers }: ApiRequest) => /:\d+$/.exec(headers.host ?? '')?.[0] ?? ''

/** The origin of pages that do not belong to the application, such as those of a payment gateway. */
export const otherOrigin = ({ name }: World, request: ApiRequest): string =>
  `http://${name}.elsewhere.localhost${portOf(request)}`

/** The application's own origin. */
export const ownOrigin = (request: ApiRequest): string =>
  worldElsewhere(request.headers.host)
    ? `http://localhost${portOf(request)}`
    : `http://${request.headers.host}`
