/** Has a row for each period in which a driver was online. */
export const ONLINE_HOURS_TABLE = 'OnlineHours'
export const TABLE_KEY_ID = '_id'
export const TABLE_KEY_ONLINE_HOURS_DRIVER_ID = 'driver_id'
/** Unix seconds. */
export const TABLE_KEY_ONLINE_HOURS_FROM_TIMESTAMP = 'from_timestamp'
/** Unix seconds; 0 while the period is open. */
export const TABLE_KEY_ONLINE_HOURS_TO_TIMESTAMP = 'to_timestamp'
/** Seconds from start to end; 0 while the period is open. */
export const TABLE_KEY_ONLINE_HOURS_DIFFERENCE = 'difference'
/** 0 at first; 2 once a report with these seconds was sent; 1 once the server has confirmed them. */
export const TABLE_KEY_IS_CALCULATED = 'is_calculated'

export const ONLINE_HOURS_SCHEMA = `CREATE TABLE IF NOT EXISTS ${ONLINE_HOURS_TABLE} (
  ${TABLE_KEY_ID} INTEGER PRIMARY KEY AUTOINCREMENT NOT NULL,
  ${TABLE_KEY_ONLINE_HOURS_DRIVER_ID} VARCHAR,
  ${TABLE_KEY_ONLINE_HOURS_FROM_TIMESTAMP} REAL,
  ${TABLE_KEY_ONLINE_HOURS_TO_TIMESTAMP} REAL,
  ${TABLE_KEY_ONLINE_HOURS_DIFFERENCE} REAL,
  ${TABLE_KEY_IS_CALCULATED} INTEGER
)`
