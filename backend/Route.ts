import type { ApiRequest, Reply } from './http.ts'
import type { World } from './World.ts'

/** One call that the application may make. */
export type Route = {
  method: 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE'
  /** Under "/api/"; a piece that begins with ":" stands for any one piece and reaches the answer in `ids`. */
  path: string
  answer: (world: World, request: ApiRequest) => Reply | Promise<Reply>
  /** The answer itself writes what the desk shows of the call. */
  writesLog?: true
}
