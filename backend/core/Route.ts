import type { Driver } from './drivers.ts'
import type { ApiRequest, Reply } from './http.ts'
import type { World } from './World.ts'

type Answer<Caller> = (world: World, request: ApiRequest, caller: Caller) => Reply | Promise<Reply>

/** One call that the application may make. */
export type Route = {
  method: 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE'
  /**
   * Under "/api/", unless it begins with "/". ":name" stands for any one piece, "*name" at the end for all that follows;
   * both reach the answer as parameters, encoded as they came. A fixed piece wins over them.
   */
  path: string
  /** Parameters without which the call makes no sense. */
  needs?: readonly string[]
  /** The answer itself writes what the desk shows of the call. */
  writesLog?: true
} & (
  | { for: 'anyone' | 'application'; answer: Answer<undefined> }
  /** A driver who is signed in. He may name nobody else as "user_id" or "driver_id". */
  | {
      for?: undefined
      /** Its "user_id" is a rider's. */
      isAboutRider?: true
      answer: Answer<Driver>
    }
)
