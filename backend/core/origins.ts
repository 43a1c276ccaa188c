import type { ApiRequest } from './http.ts'
import type { World } from './World.ts'

/** Browsers take every name below "localhost" for this machine. No cookie goes there, so the name says the world. */
const ELSEWHERE = /^([\w-]+)\.elsewhere\.localhost(:\d+)?$/

/** The world whose other origin is asked, if one is. */
export const worldElsewhere = (host = ''): string | undefined => ELSEWHERE.exec(host)?.[1]

const portOf = ({ headers }: ApiRequest) => /:\d+$/.exec(headers.host ?? '')?.[0] ?? ''

/** Where pages stand that are not the application's, such as those of a payment gateway. */
export const otherOrigin = ({ name }: World, request: ApiRequest): string =>
  `http://${name}.elsewhere.localhost${portOf(request)}`

/** Where the application stands. */
export const ownOrigin = (request: ApiRequest): string =>
  worldElsewhere(request.headers.host)
    ? `http://localhost${portOf(request)}`
    : `http://${request.headers.host}`
