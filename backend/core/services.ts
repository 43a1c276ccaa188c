/** The numbers that the platform gives its services. */
export const SERVICE = { taxi: 1, rental: 2, food: 7, parcel: 8, cargo: 9 } as const

export type ServiceName = keyof typeof SERVICE

/** A table with a row for each service, under its number. */
export type ByService<Row> = Record<(typeof SERVICE)[keyof typeof SERVICE], Row>
