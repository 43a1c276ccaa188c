import { useFocusEffect } from '@react-navigation/native'
import { useCallback } from 'react'
import { Linking } from 'react-native'
import type { Id } from '#/base/ids'
import { OWNER_DRIVER, type OwnerType } from '#/config/codes/Constants'
import { handleAndroidBackButton } from '#/core/navigation/AndroidBackButton'
import { keepAsker } from '#/core/navigation/asker'
import { NavigationService } from '#/core/navigation/NavigationService'
import { myProfileApis } from '#/features/account/myProfileApis'
import { driverId } from '#/features/account/signedIn'
import { DriverProfileApi } from '#/net/clients/DriverProfileApi'
import { registerApi } from '#/net/clients/registerApi'
import { uploadImageOnS3 } from '#/net/uploadImageOnS3'
import { device } from '#/platform/device'
import { downloadFile } from '#/platform/download'
import { Strings } from '#/strings/Strings'
import { confirm } from '#/ui/dialogs/confirm'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { showErrorToast, showToast } from '#/ui/dialogs/toasts'
import { PermissionHelper } from '#/ui/photos/PermissionHelper'
import { useKeptPhotos } from '#/ui/photos/useKeptPhotos'
import { useLoaded } from '#/ui/screen/useLoaded'
import { getFileName, mergeDocuments, type WantedDocument } from './wantedDocuments'

/** Without `ownerId` the driver has no vehicle, and there are no rows. */
type Documents = { ownerId?: Id; rows: WantedDocument[] }

async function getDocuments(type: OwnerType, onSuccess: (found: Documents) => void, onError: () => void) {
  const ownerId =
    type === OWNER_DRIVER ? driverId() : await keepAsker(DriverProfileApi.getAssignedVehicleId())
  if (!ownerId) {
    showErrorToast(Strings.Error_5002)
    return onSuccess({ rows: [] })
  }
  const getTypes = type === OWNER_DRIVER ? registerApi.getDriverDocuments : registerApi.getVehicleDocuments
  myProfileApis.getDriverDocuments(
    ownerId,
    stored =>
      getTypes(
        types => onSuccess({ ownerId, rows: mergeDocuments(types, stored) }),
        () => (stored.length > 0 ? onSuccess({ ownerId, rows: stored }) : onError()),
      ),
    onError,
  )
}

function download(row: WantedDocument): void {
  showToast(Strings.downloading_file)
  downloadFile(row.document_path ?? '', getFileName(row)).then(
    () => showToast(Strings.file_downloaded_msg),
    () => showErrorToast(Strings.something_went_wrong),
  )
}

/**
 * An iPhone shows a downloaded file over the whole application, without a way back. At its own address the document opens
 * in a window that the driver can close, and that only right after his touch.
 */
function onDownloadClicked(row: WantedDocument): void {
  if (device.isIOS) Linking.openURL(row.document_path ?? '')
  else PermissionHelper.checkStoragePermission(() => download(row))
}

type Upload = { row: WantedDocument; address: string }

/**
 * Saves replaced documents first, then new ones, not both at once: a failure takes the spinner away, and the driver
 * could submit again while the other request still runs. Resolves with the documents that the server took.
 */
async function save(owner: { type: OwnerType; type_id: Id }, uploads: Upload[]): Promise<Upload[]> {
  const send = (request: typeof myProfileApis.saveDriverDocuments, half: Upload[]) =>
    new Promise<Upload[]>(resolve => {
      if (half.length === 0) return resolve([])
      const documents = half.map(({ row, address }) => ({
        // A new document has no id yet: in its place the server takes the id of the document's type.
        document_id: row.document_id ?? row.document_type_id,
        document_title: row.document_type_title,
        document_path: address,
      }))
      request(
        { ...owner, documents: JSON.stringify(documents) },
        () => resolve(half),
        () => resolve([]),
      )
    })
  const replaced = await keepAsker(
    send(
      myProfileApis.saveDriverDocuments,
      uploads.filter(({ row }) => row.document_id != null),
    ),
  )
  const added = await send(
    registerApi.saveDriverDocuments,
    uploads.filter(({ row }) => row.document_id == null),
  )
  return [...replaced, ...added]
}

export function useDocuments(type: OwnerType) {
  const documents = useLoaded<Documents>(
    useCallback((onSuccess, onError) => getDocuments(type, onSuccess, onError), [type]),
  )
  /** The photos that the server does not have yet, by the type of their document. */
  const { photos, pick, drop } = useKeptPhotos()
  const isDocumentSelected = Object.values(photos).some(Boolean)

  /** Leaving the screen discards photos that are not sent yet, so the driver is asked first. */
  const onBack = useCallback(() => {
    if (isDocumentSelected)
      confirm({
        message: Strings.leave_unsent,
        cancelable: true,
        favoursNo: true,
        onYes: NavigationService.goBack,
      })
    else NavigationService.goBack()
    return true
  }, [isDocumentSelected])
  useFocusEffect(useCallback(() => handleAndroidBackButton(onBack), [onBack]))

  async function onSubmitClicked(): Promise<void> {
    const { ownerId, rows = [] } = documents.data ?? {}
    if (!ownerId) return
    const uploads: Upload[] = []
    const endWait = ProgressDialog.show()
    try {
      for (const row of rows) {
        const photo = photos[row.document_type_id]
        if (!photo) continue
        const ownerType = type === OWNER_DRIVER ? 'driver' : 'vehicle'
        uploads.push({
          row,
          address: await uploadImageOnS3(photo, 'document', ownerType, ownerId, row.document_type_id),
        })
      }
    } catch {
      // The upload has shown the driver why it failed. The photos stay for another try.
      return endWait()
    }
    const saved = await keepAsker(save({ type, type_id: ownerId }, uploads))
    await keepAsker(drop(saved.map(({ row }) => row.document_type_id)))
    endWait()
    if (saved.length === uploads.length) showToast(Strings.register_document_upload_message)
    // Also after a failure: if only the reply was lost, the document now comes with its id, and is not made twice.
    documents.reload()
  }

  return {
    documents,
    photos,
    isDocumentSelected,
    onBack,
    onDocumentClicked: ({ document_type_id }: WantedDocument) => pick(document_type_id),
    onDownloadClicked,
    onSubmitClicked,
  }
}
