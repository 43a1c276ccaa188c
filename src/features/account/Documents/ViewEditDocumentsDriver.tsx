/*
 * Lists the documents of the driver or of his vehicle, with a badge for how each one stands.
 * `useDocuments` loads the rows, keeps the newly picked photos and sends them; this screen
 * combines the two to decide what a row shows. A picked photo takes precedence over the server's
 * status until it is sent. If there is no owner, a message replaces the list.
 */
import { Image, StyleSheet } from 'react-native'
import { OWNER_DRIVER } from '#/config/codes/Constants'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { DocumentRow } from '#/features/registration/UploadDocuments/DocumentRow'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { ImageButton } from '#/ui/buttons/ImageButton'
import { FormBody } from '#/ui/forms/FormBody'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { NoDataView } from '#/ui/screen/NoDataView'
import { WhenLoaded } from '#/ui/screen/WhenLoaded'
import { useDocuments } from './useDocuments'
import type { WantedDocument } from './wantedDocuments'

const APPROVED = 1
const REJECTED = 2

/**
 * Statuses are compared as numbers, so "1" counts like 1. Any value that is neither approved nor
 * rejected, an absent one included, shows as pending.
 */
function StateBadge({ row, isPicked }: { row: WantedDocument; isPicked: boolean }) {
  const badge = (label: string, source: typeof Images.ic_download) => (
    <Image aria-label={label} source={source} resizeMode="contain" style={styles.badge} />
  )
  // The server's status speaks of the photo that it has, not of the new one.
  if (isPicked) return badge('Picked', Images.ic_UploadImageIcon)
  if (Number(row.document_status) === APPROVED) return badge('Approved', Images.ic_PaymentSuccessImg)
  if (Number(row.document_status) === REJECTED) return badge('Rejected', Images.ic_documen_status_incorrect)
  return badge('Pending', Images.ic_documen_status_pending)
}

/** The documents of the driver or of his vehicle: how their review stands, and the way to hand in new ones. */
export function ViewEditDocumentsDriver({
  route,
}: {
  route: { params?: RouteParams['ViewEditDocumentsDriver'] }
}) {
  const type = route.params?.type ?? OWNER_DRIVER
  const { documents, photos, isDocumentSelected, ...acts } = useDocuments(type)
  // Switches off both picking and submitting. Documents can still be viewed and downloaded.
  const isEditable = !EditionConfig.disabledEditDocument
  // Rows for which the server has no photo. Their position here gives the number on the badge: if
  // the second and third of three rows are missing, they show 1 and 2. Picking a photo does not
  // change `document_path`, so the other numbers stay as they are.
  const missing = documents.data?.rows.filter(row => !row.document_path) ?? []

  // Photos are kept by document type, since a new document has no id yet; the row's key falls back
  // to the type for the same reason. An undefined status becomes NaN, which fails the comparison
  // with -1 and hides the download button.
  function drawRow(row: WantedDocument) {
    const isPicked = !!photos[row.document_type_id]
    const hasPhoto = isPicked || !!row.document_path
    return (
      <DocumentRow
        key={row.document_id ?? `type ${row.document_type_id}`}
        type={{ ...row, document_type_id: undefined }}
        badge={hasPhoto ? <StateBadge row={row} isPicked={isPicked} /> : missing.indexOf(row) + 1}
        note={isPicked ? Strings.not_sent_yet : undefined}
        hasPhoto={hasPhoto}
        onPick={isEditable ? () => acts.onDocumentClicked(row) : undefined}
      >
        {Number(row.document_status) >= -1 && (
          <ImageButton
            aria-label="Download"
            source={Images.ic_download}
            style={styles.download}
            containerStyle={styles.touch}
            onPress={() => acts.onDownloadClicked(row)}
          />
        )}
      </DocumentRow>
    )
  }

  // One picked photo is enough to submit, even while other documents are missing.
  const submit = (
    <Button title={Strings.Submit} disabled={!isDocumentSelected} onPress={acts.onSubmitClicked} />
  )
  // The header's arrow uses the hook's `onBack`, so it asks about unsent photos just as Android's
  // back button does.
  return (
    <MainContainer
      header={backHeader(
        type === OWNER_DRIVER ? Strings.PersonalDocument : Strings.VehicleDocuments,
        acts.onBack,
      )}
    >
      <WhenLoaded loaded={documents}>
        {({ ownerId, rows }) =>
          ownerId ? (
            <FormBody button={isEditable && submit}>{rows.map(drawRow)}</FormBody>
          ) : (
            <NoDataView message={Strings.Error_5002} />
          )
        }
      </WhenLoaded>
    </MainContainer>
  )
}

/**
 * The padding enlarges the area to touch from 20 to 44 (20 + 2 × 12), and the negative margin
 * takes back part of the width that this adds.
 */
const styles = StyleSheet.create({
  badge: { width: SizeScale.size32, height: SizeScale.size32 },
  download: { width: 20, height: 20 },
  touch: { padding: 12, marginHorizontal: -SizeScale.size8 },
})
