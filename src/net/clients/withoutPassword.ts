import type { UserRecord } from '#/app/core/records/driver'

/** The server may send a user's password along, if only its hash. The application must not keep it. */
export const withoutPassword = <User extends UserRecord>(user: User): User =>
  Object.fromEntries(Object.entries(user).filter(([name]) => name !== 'password')) as User
