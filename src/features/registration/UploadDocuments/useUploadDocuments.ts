import { isSameId } from '#/base/ids'
import { DRIVER_REGISTER_DRIVER_DOCUMENTS, DRIVER_REGISTER_VEHICLE_DOCUMENTS } from '#/config/codes/Constants'
import type { RouteName } from '#/core/navigation/RouteParams'
import { store } from '#/core/store/store'
import { type Subject, useListStep } from '#/features/registration/useStep'
import type { DocumentType } from '#/net/clients/RegistrationRecords'
import { registerApi } from '#/net/clients/registerApi'
import { uploadImageOnS3 } from '#/net/uploadImageOnS3'
import type { PickedImage } from '#/platform/photos'
import { Strings } from '#/strings/Strings'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { showErrorToast } from '#/ui/dialogs/toasts'
import { useKeptPhotos } from '#/ui/photos/useKeptPhotos'
import type { Load } from '#/ui/screen/useLoaded'

/** A newcomer who has begun on another phone is asked only for the documents that the server does not have. */
const loadBy =
  (ask: 'getDriverDocuments' | 'getVehicleDocuments', step: RouteName): Load<DocumentType[]> =>
  (onSuccess, onError) =>
    registerApi[ask](types => {
      const missing = store.getState().session.registrationData?.missing?.[step]
      onSuccess(
        types.filter(
          ({ document_type_id }) => !missing || missing.some(type => isSameId(type, document_type_id)),
        ),
      )
    }, onError)

const ofDriver = {
  step: DRIVER_REGISTER_DRIVER_DOCUMENTS,
  owner: 'driver',
  load: loadBy('getDriverDocuments', 'UploadDocumentsDriver'),
  save: 'saveDriverDocuments',
} as const

const ofVehicle = {
  step: DRIVER_REGISTER_VEHICLE_DOCUMENTS,
  owner: 'vehicle',
  load: loadBy('getVehicleDocuments', 'UploadDocumentsVehicle'),
  save: 'saveVehicleDocuments',
} as const

/** Collects a photo for each document that the company wants, uploads them one after the other and saves the list. */
export function useUploadDocuments(subject: Subject) {
  const { step, owner, load, save } = subject.isForDriver ? ofDriver : ofVehicle
  const { list, moveOn, ownerId, type } = useListStep(step, subject, load)
  /** The picked photos, by the type of their document. */
  const { photos, pick } = useKeptPhotos()

  async function uploadDocumentsOnServer(picked: (DocumentType & PickedImage)[]) {
    const records = []
    for (const { document_type_id, document_type_title, ...photo } of picked)
      records.push({
        document_id: document_type_id,
        document_title: document_type_title,
        document_path: await uploadImageOnS3(photo, 'document', owner, ownerId, document_type_id),
      })
    registerApi[save]({ type_id: ownerId, type, documents: JSON.stringify(records) }, () => {
      ProgressDialog.hide()
      moveOn()
    })
  }

  return {
    step,
    list,
    photos,
    moveOn,
    onDocumentClicked: pick,
    onSubmitClicked() {
      // If the list has not loaded, nobody knows whether it is empty, so it is loaded again.
      if (!list.data) return list.reload()
      const picked = []
      for (const document of list.data) {
        const photo = photos[document.document_type_id]
        if (!photo)
          return showErrorToast(Strings.formatString(Strings.Please_select, document.document_type_title))
        picked.push({ ...document, ...photo })
      }
      const endWait = ProgressDialog.show()
      // An upload that fails tells the driver why by itself.
      uploadDocumentsOnServer(picked).catch(endWait)
    },
  }
}
