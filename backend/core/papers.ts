import { companyIn } from './company.ts'
import { type Driver, perDriver } from './drivers.ts'
import { vehicleIdOf } from './vehicles.ts'
import { perWorld, type World } from './World.ts'

/**
 * Whether a document, or an answer to the company's own questions, belongs to a driver or to his vehicle. The calls say
 * it in "type".
 */
export const OWNER = { driver: 1, vehicle: 2 }

export const DOCUMENT_STATUS = { pending: 0, approved: 1, rejected: 2 }

type StoredDocument = {
  document_id: number
  document_type_id: number
  document_title: string
  document_path: string
  document_status: number
  type: number
}

/** The bank account and the documents that a driver has sent. The account is empty until he does. */
export const papersOf = perDriver(() => ({
  bankAccount: {} as Record<string, unknown>,
  documents: [] as StoredDocument[],
}))

/** Whether `type` and `type_id` name this driver or his vehicle. */
export function isOwnerOf(driver: Driver, { type, type_id }: Record<string, unknown>): boolean {
  if (Number(type) === OWNER.driver) return String(type_id) === String(driver.user.id)
  return Number(type) === OWNER.vehicle && !!driver.vehicle && String(type_id) === String(vehicleIdOf(driver))
}

const documentTypes = [
  {
    id: 1,
    type: OWNER.driver,
    title: 'Driving licence',
    description: 'The side with your photo.',
    always: true,
  },
  { id: 2, type: OWNER.driver, title: 'Identity card', description: '' },
  { id: 3, type: OWNER.vehicle, title: 'Insurance', description: 'It must cover paid trips.', always: true },
  { id: 4, type: OWNER.vehicle, title: 'Inspection report', description: '' },
]

/** Whether the company asks newcomers for more than the minimum. */
export const asksMuch = (world: World) => companyIn(world).settings.asks_much === 'Y'

/** The documents that the company asks of a driver, or for a vehicle. */
export const documentTypesFor = (world: World, owner: unknown) =>
  documentTypes
    .filter(({ type, always }) => type === Number(owner) && (always || asksMuch(world)))
    .map(({ id, title, description }) => ({
      document_type_id: id,
      document_type_title: title,
      document_type_description: description,
    }))

const countIn = perWorld(() => ({ documents: 0 }))

/** Stores a document for review. It replaces an earlier one of the same type. */
export function fileDocument(
  world: World,
  driver: Driver,
  document: Omit<StoredDocument, 'document_id' | 'document_status'>,
): void {
  const papers = papersOf(driver)
  papers.documents = [
    ...papers.documents.filter(({ document_type_id }) => document_type_id !== document.document_type_id),
    { ...document, document_id: 7000 + ++countIn(world).documents, document_status: DOCUMENT_STATUS.pending },
  ]
}

/** Reads a list of records that was sent as a JSON text. Returns nothing for any other text. */
export function recordsIn(text: unknown): Record<string, unknown>[] | undefined {
  try {
    const list: unknown = JSON.parse(String(text))
    return Array.isArray(list) && list.every(item => Object(item) === item) ? list : undefined
  } catch {
    return undefined
  }
}
