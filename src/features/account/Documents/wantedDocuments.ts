import { type Id, isSameId } from '#/base/ids'
import type { StoredDocument } from '#/features/account/myProfileApis'
import type { DocumentType } from '#/net/clients/RegistrationRecords'

/** A type of document that the company asks for, with the stored one if there is one. */
export type WantedDocument = Partial<StoredDocument> &
  Partial<Omit<DocumentType, 'document_type_id'>> & { document_type_id: Id }

export const mergeDocuments = (types: DocumentType[], stored: StoredDocument[]): WantedDocument[] =>
  types.map(type => ({
    ...stored.find(({ document_type_id }) => isSameId(document_type_id, type.document_type_id)),
    ...type,
  }))

/** The letters of the title, and the extension of the file that the address ends in. */
export function getFileName({ document_type_title = '', document_path = '' }: WantedDocument): string {
  const path = URL.canParse(document_path) ? new URL(document_path).pathname : document_path.split(/[?#]/)[0]
  const extension = /\.[a-z\d]+$/i.exec(path ?? '')?.[0] ?? ''
  return (document_type_title.replace(/[^a-z]/gi, '') || 'Document') + extension
}
