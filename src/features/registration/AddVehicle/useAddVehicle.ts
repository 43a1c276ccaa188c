/*
 * Loads the brands and models, keeps what the driver enters and sends the new vehicle. The chosen
 * entries are held apart from the form: the form has the titles to show, the choice has the ids to
 * send, and both must change together. On submit the photo is uploaded first, because the
 * vehicle's record needs the resulting image. The id from the server's answer is then handed on to
 * the next step.
 */
import { useEffect, useEffectEvent, useState } from 'react'
import { isSameId } from '#/base/ids'
import { DRIVER_REGISTER_ADD_VEHICLE } from '#/config/codes/Constants'
import { NavigationService } from '#/core/navigation/NavigationService'
import { store } from '#/core/store/store'
import { RegistrationFlow } from '#/features/registration/RegistrationFlow'
import { useStep } from '#/features/registration/useStep'
import type { VehicleBrand, VehicleModel } from '#/net/clients/RegistrationRecords'
import { registerApi } from '#/net/clients/registerApi'
import { uploadImageOnS3 } from '#/net/uploadImageOnS3'
import { Strings } from '#/strings/Strings'
import { showActionSheet } from '#/ui/choices/ActionSheet'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { showErrorToast } from '#/ui/dialogs/toasts'
import { useKeptForm } from '#/ui/forms/useForm'
import { useKept } from '#/ui/forms/useKept'
import { useKeptPhotos } from '#/ui/photos/useKeptPhotos'

/** The company's brands and models. A list that has not loaded is `undefined`. */
function useCatalogue() {
  const [brands, setBrands] = useState<VehicleBrand[]>()
  const [models, setModels] = useState<VehicleModel[]>()

  function load() {
    // Counts the requests that are still open, from 2 down to 0, whether they succeed or fail. The
    // progress dialog is hidden only by the last one, so a quick first answer does not end the
    // wait for the second. Each load has its own counter.
    let apiCount = 2
    const checkForApiCount = () => {
      if (--apiCount <= 0) ProgressDialog.hide()
    }
    const keepBy =
      <Entry>(keep: (list: Entry[]) => void) =>
      (list: Entry[] | undefined) => {
        // An answer without a list is stored as an empty one and so counts as loaded. A failed
        // request stores nothing: a list that was undefined stays so, and the next tap on its
        // field loads again.
        keep(list ?? [])
        checkForApiCount()
      }
    registerApi.getVehicleBrands(keepBy<VehicleBrand>(setBrands), checkForApiCount)
    registerApi.getVehicleModels(keepBy<VehicleModel>(setModels), checkForApiCount)
  }

  // As an effect event, load need not be a dependency, so the effect runs on mount and not after
  // every render.
  const loadFirst = useEffectEvent(load)
  useEffect(() => loadFirst(), [])
  return { brands, models, load }
}

export function useAddVehicle() {
  const moveOn = useStep(DRIVER_REGISTER_ADD_VEHICLE)
  const { brands, models, load } = useCatalogue()
  const form = useKeptForm({
    vehicleBrand: '',
    vehicleModel: '',
    manufacturer: '',
    numberPlate: '',
    color: '',
  })
  const [{ brand, model }, setChoice] = useKept<{ brand?: VehicleBrand; model?: VehicleModel }>('choice', {})
  const { photos, pick } = useKeptPhotos()
  const photo = photos.vehicle

  function chooseBrand(chosen: VehicleBrand) {
    // Replacing the whole choice also drops the model. Otherwise a model of the former brand could
    // be sent with the new one. The model's text is cleared below for the same reason.
    setChoice({ brand: chosen })
    form.set('vehicleBrand', chosen.title)
    form.set('vehicleModel', '')
  }

  function chooseModel(chosen: VehicleModel) {
    setChoice({ brand, model: chosen })
    form.set('vehicleModel', chosen.title)
  }

  return {
    form,
    photo,
    onPickImage: () => pick('vehicle'),

    onVehicleBrandClicked() {
      // A missing list is loaded by this tap, which opens no sheet; the driver taps again once the
      // list is there. The same holds for the models.
      if (!brands) return load()
      const entries = brands.map(each => ({ title: each.title, onPress: () => chooseBrand(each) }))
      if (entries.length) showActionSheet(Strings.select_brand, entries)
    },

    onVehicleModelClicked() {
      if (!models) return load()
      // Offers only the models whose brand_id matches the chosen brand.
      const entries = models
        .filter(({ brand_id }) => isSameId(brand_id, brand?.id))
        .map(each => ({ title: each.title, onPress: () => chooseModel(each) }))
      if (entries.length) showActionSheet(Strings.select_model, entries)
      else showErrorToast(Strings.please_select_brand_first)
    },

    /** The step stays noted in the session, so the landing screen later offers to go on here. */
    onSkip: () =>
      RegistrationFlow.showRegisterCompleteDialog(Strings.register, Strings.register_msg, () =>
        NavigationService.reset('IntroScreen'),
      ),

    onSubmitClicked() {
      // The trimmed texts are both checked and sent, so a plate of mere spaces is refused and ' AB
      // 12 ' goes out as 'AB 12'.
      const manufacturer = form.values.manufacturer.trim()
      const number_plate = form.values.numberPlate.trim()
      const color = form.values.color.trim()
      if (!brand) return form.refuse('vehicleBrand', Strings.please_select_brand)
      if (!model) return form.refuse('vehicleModel', Strings.please_select_model)
      if (!manufacturer) return form.refuse('manufacturer', Strings.val_manufacturer)
      if (!number_plate) return form.refuse('numberPlate', Strings.val_number_plate)
      if (!color) return form.refuse('color', Strings.val_color)
      // The photo is not a field of the form, so its absence is reported by a toast instead of
      // refuse.
      if (!photo) return showErrorToast(Strings.select_vehicle_image)

      const driver_id = store.getState().session.user?.id
      const vehicle = { brand_id: brand.id, model_id: model.id, manufacturer, number_plate, color, driver_id }
      // Runs only after the upload has succeeded, so no vehicle is saved without its image. If the
      // upload fails, endWait closes the progress dialog instead.
      const addVehicle = (image: string) =>
        registerApi.addVehicle({ ...vehicle, image }, ({ id }) => moveOn({ vehicleId: id }))
      const endWait = ProgressDialog.show()
      // An upload that fails tells the driver why by itself.
      uploadImageOnS3(photo, 'profile', 'vehicle').then(addVehicle, endWait)
    },
  }
}
