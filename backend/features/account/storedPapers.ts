/*
 * Hands out a driver's bank account and documents, takes changes to them, and lets the desk set
 * one verdict on them. The routes and the desk action reach the papers through papersOnFile, which
 * fills in the papers of a sample driver on first use. A new photo makes its document pending,
 * which brings it into the review panel until a verdict changes its status.
 */
import type { DeskAction } from '../../core/DeskAction.ts'
import { type Driver, driversIn, driverWithId, perDriver } from '../../core/drivers.ts'
import type { Panel } from '../../core/Feature.ts'
import { asHtml, file, problem, refusal, success } from '../../core/http.ts'
import { pictureCell } from '../../core/objectStore.ts'
import {
  DOCUMENT_STATUS,
  documentTypesFor,
  fileDocument,
  isOwnerOf,
  OWNER,
  papersOf,
  recordsIn,
} from '../../core/papers.ts'
import type { Route } from '../../core/Route.ts'
import type { World } from '../../core/World.ts'

const samplesOf = perDriver(() => ({ areFiled: false }))

/**
 * The driver's papers. Sample drivers have sent theirs long ago: a bank account, and the first document of each kind.
 */
function papersOnFile(world: World, driver: Driver) {
  const papers = papersOf(driver)
  if (!driver.isSample || !driver.isRegistered || samplesOf(driver).areFiled) return papers
  // The flag is set before the documents are looked at, so a sample driver who already has some is
  // never given samples later either.
  samplesOf(driver).areFiled = true
  if (papers.documents.length > 0) return papers
  const { id, first_name, last_name } = driver.user
  // Details that are already stored come last in the spread and win over the sample ones. A driver
  // with the id 7 gets the account number 40001007.
  papers.bankAccount = {
    bank_name: 'Harbour Bank',
    account_name: `${first_name} ${last_name}`,
    account_number: String(40_001_000 + id),
    ifsc: 'HARB0001',
    account_type: 1,
    ...papers.bankAccount,
  }
  // The slice files at most one document for each kind of owner, and none where there are no
  // document types.
  for (const type of Object.values(OWNER))
    for (const { document_type_id, document_type_title } of documentTypesFor(world, type).slice(0, 1)) {
      // Encoding keeps the title within one segment of the path, whatever characters it has. The
      // sample_documents route below decodes it again to draw the picture.
      const document_path = `/api/sample_documents/${encodeURIComponent(document_type_title)}/scan.svg`
      fileDocument(world, driver, {
        type,
        document_type_id,
        document_title: document_type_title,
        document_path,
      })
    }
  // The list was empty before the loop, so this approves sample papers only, never a document that
  // waits for the desk.
  for (const document of papers.documents) document.document_status = DOCUMENT_STATUS.approved
  return papers
}

/**
 * The order matters: the PUT route requires the first three names and treats the other two as
 * optional.
 */
const BANK_FIELDS = ['bank_name', 'account_name', 'account_number', 'ifsc', 'account_type']

const notHis = () => problem(403, 'This belongs to another driver')

/** The bank account and the documents that a driver has handed in. */
export const paperRoutes: Route[] = [
  {
    method: 'GET',
    path: 'v3.2/driver/account/:driver_id',
    answer: (world, _, driver) => success(papersOnFile(world, driver).bankAccount),
  },
  {
    method: 'PUT',
    path: 'v3.2/driver/account/:driver_id',
    needs: BANK_FIELDS.slice(0, 3),
    answer(world, { params }, driver) {
      const { bankAccount } = papersOnFile(world, driver)
      // This route only changes an account. Fields that are absent from the request, or null, keep
      // their stored value.
      if (Object.keys(bankAccount).length === 0) return refusal('You have no bank account yet')
      for (const name of BANK_FIELDS) bankAccount[name] = params[name] ?? bankAccount[name]
      return success()
    },
  },
  {
    method: 'GET',
    path: 'v3.2/base/documents/:type_id',
    answer(world, { params: { type_id } }, driver) {
      // The request names an id but not whose it is, so each kind of owner is tried in turn and
      // the first that fits decides which documents are listed.
      const owner = Object.values(OWNER).find(type => isOwnerOf(driver, { type, type_id }))
      if (!owner) return notHis()
      return success({
        documents: papersOnFile(world, driver).documents.filter(({ type }) => type === owner),
      })
    },
  },
  {
    method: 'PUT',
    path: 'v3.2/base/documents',
    needs: ['type', 'type_id', 'documents'],
    answer(world, { params }, driver) {
      if (!isOwnerOf(driver, params)) return notHis()
      const own = papersOnFile(world, driver).documents.filter(({ type }) => type === Number(params.type))
      // Ids are looked up only among the documents of the requested type, so the id of another
      // type's document counts as unknown.
      const changes = recordsIn(params.documents)?.map(({ document_id, document_path }) => ({
        stored: own.find(document => document.document_id === Number(document_id)),
        document_path,
      }))
      // All entries are checked before the first one is written, so one bad entry leaves every
      // document as it was. An empty list passes and changes nothing.
      if (!changes?.every(({ stored, document_path }) => stored && document_path))
        return problem(400, 'documents is no list of stored documents')
      // The check above has made sure that stored exists; the default only satisfies the type.
      // Object.assign writes into the driver's own record, not into a copy.
      for (const { stored = {}, document_path } of changes)
        Object.assign(stored, { document_path, document_status: DOCUMENT_STATUS.pending })
      return success()
    },
  },
  {
    method: 'GET',
    for: 'anyone',
    path: 'sample_documents/:title/scan.svg',
    answer: (_, { params }) =>
      file(
        'image/svg+xml',
        `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 340 210"><rect width="340" height="210" rx="12" fill="#e5f2fd"/><text x="24" y="48" font-size="24">${asHtml(decodeURIComponent(String(params.title)))}</text></svg>`,
      ),
  },
]

const verdicts = Object.keys(DOCUMENT_STATUS) as (keyof typeof DOCUMENT_STATUS)[]

export const reviewDocuments: DeskAction = {
  name: 'review-documents',
  label: "Review a driver's documents",
  fields: () => ({ driver: '1', verdict: 'approved' }),
  choices: { verdict: verdicts },
  // The verdict goes to all documents of the driver, also to those that had one before.
  run(world, { driver, verdict }) {
    for (const document of papersOnFile(world, driverWithId(world, driver)).documents)
      document.document_status = DOCUMENT_STATUS[verdict as (typeof verdicts)[number]]
  },
}

export const reviewPanel: Panel = {
  title: 'Documents to review',
  columns: ['Driver', 'Document', 'Photo'],
  // Reads papersOf and not papersOnFile, so that showing the panel does not file any sample
  // papers.
  rows: world =>
    driversIn(world)
      .filter(({ isRegistered }) => isRegistered)
      .flatMap(driver =>
        papersOf(driver)
          .documents.filter(({ document_status }) => document_status === DOCUMENT_STATUS.pending)
          .map(({ document_title, document_path }) => [
            driver.user.first_name,
            document_title,
            pictureCell('Open the photo', document_path),
          ]),
      ),
}
