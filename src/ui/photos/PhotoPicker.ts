import { EditionConfig } from '#/config/edition/EditionConfig'
import { keepAsker } from '#/core/navigation/asker'
import { setSessionField, store } from '#/core/store/store'
import { type CameraType, choosePhoto, type PickedImage, readPhoto } from '#/platform/photos'
import { noteUnsaved } from '#/platform/unsaved'
import { Strings } from '#/strings/Strings'
import { showActionSheet } from '#/ui/choices/ActionSheet'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { showErrorToast } from '#/ui/dialogs/toasts'
import { PermissionHelper } from './PermissionHelper'

type Options = {
  onFileSelect: (image: PickedImage) => void | Promise<void>
  /**
   * Called when the camera or the gallery opens, and again when the driver is back, with a photo or without. A phone that
   * is short of memory may end the page in between.
   */
  onAway?: (isAway: boolean) => void
  title?: string
  /** Offers neither the camera nor the gallery. */
  noImage?: boolean
  /** One more entry with the title `value`. */
  extraParam?: { value?: string; callback?: () => void }
  cameraType?: CameraType
}

/** The values in the edition's `mediaOption`. */
const CAMERA = 1
const GALLERY = 2

const losesCameraPhotos = () => store.getState().session.losesCameraPhotos === true

const noteLoss = (isLost: boolean) => store.dispatch(setSessionField('losesCameraPhotos', isLost))

/**
 * Lets the driver take a photo or choose one from the gallery. `onFileSelect` gets it as a small upright picture. If he
 * cancels, nothing happens.
 */
export function PhotoPicker({
  onFileSelect,
  onAway,
  title,
  noImage,
  extraParam,
  cameraType = 'front',
}: Options): void {
  const offers = (source: number) => !noImage && EditionConfig.mediaOption.includes(source)

  async function pick(camera?: CameraType) {
    const end = noteUnsaved()
    onAway?.(true)
    const hasLost = losesCameraPhotos()
    // A page that the phone ends can note nothing any more. So the photo counts as lost until the driver is back.
    if (camera) noteLoss(true)
    try {
      const file = await keepAsker(choosePhoto(camera))
      if (camera) noteLoss(!file && hasLost)
      if (!file) return
      // A slow phone takes a second or two. If the driver pressed the form's main button meanwhile, it would be sent
      // without the photo.
      const endWait = ProgressDialog.show()
      await readPhoto(file)
        .then(onFileSelect, () => showErrorToast(Strings.photo_not_readable))
        .finally(endWait)
    } finally {
      end()
      onAway?.(false)
    }
  }

  const entries = [
    offers(CAMERA) && {
      title: Strings.camera,
      onPress: () => PermissionHelper.checkCameraPermission(() => pick(cameraType)),
    },
    offers(GALLERY) && {
      title: Strings.gallery,
      onPress: () => PermissionHelper.checkGallryPermission(pick),
    },
    !!extraParam?.value && { title: extraParam.value, onPress: () => extraParam.callback?.() },
  ]
  showActionSheet(
    title || Strings.selectOption,
    entries.filter(entry => entry !== false),
    losesCameraPhotos() && offers(GALLERY) ? Strings.camera_closed_page : undefined,
  )
}

/** Opens the picker with the camera that the edition prefers. Screens use this. */
export const pickPhoto = (onFileSelect: Options['onFileSelect'], onAway?: Options['onAway']): void =>
  PhotoPicker({ onFileSelect, onAway, cameraType: EditionConfig.openFrontCamera ? 'front' : 'back' })
