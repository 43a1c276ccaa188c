import type { Driver } from './drivers.ts'
import type { ApiRequest, Reply } from './http.ts'
import type { World } from './World.ts'

type Answer<Caller> = (world: World, request: ApiRequest, caller: Caller) => Reply | Promise<Reply>

/**
 * One call that the application can make. It is for a signed-in driver unless `for` says otherwise: for "application"
 * it must come from the company's application, for "anyone" the caller is not checked at all.
 */
export type Route = {
  method: 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE'
  /**
   * The path below "/api/", or a whole path if it begins with "/". ":name" stands for any one piece, "*name" at the end
   * for everything that follows. Both are passed to `answer` as parameters, encoded as they came. If a fixed piece fits
   * as well, the fixed one wins.
   */
  path: string
  /** Parameters that must be there. Without one of them the call is refused. */
  needs?: readonly string[]
  /** The call is also refused if it has any other parameter. */
  takesNoMore?: true
  /** `answer` itself writes the entry for the desk's log. */
  writesLog?: true
} & (
  | { for: 'anyone' | 'application'; answer: Answer<undefined> }
  /** For a signed-in driver. The call may name no other driver as "user_id" or "driver_id". */
  | {
      for?: undefined
      /** "user_id" may name a rider. */
      isAboutRider?: true
      answer: Answer<Driver>
    }
)
