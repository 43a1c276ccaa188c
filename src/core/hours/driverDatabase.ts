import { setSessionField, store } from '#/core/store/store'
import { type Database, openDatabase, type Row, type Value } from '#/platform/database'
import { ONLINE_HOURS_SCHEMA } from './onlineHoursTable'

/** The version of the tables' layout. */
const VERSION = 1

let database: Database | undefined

/** The database on the phone. It is opened at the first call. */
export async function getDB(): Promise<Database> {
  if (database) return database
  database = openDatabase('driver.sqlite', ONLINE_HOURS_SCHEMA)
  if (store.getState().session.db_version !== VERSION) {
    store.dispatch(setSessionField('db_version', VERSION))
  }
  return database
}

/** The rows that a statement finds; `undefined` if there are none. */
export async function selectQuery(statement: string, params: Value[]): Promise<Row[] | undefined> {
  const rows = await (await getDB()).run([statement, ...params])
  return rows.length > 0 ? rows : undefined
}
