import { useState } from 'react'
import type { Id } from '#/base/ids'
import { keepEntry, keepPhotos, keptPhotos } from '#/core/store/keptForm'
import { type PickedImage, photoOf } from '#/platform/photos'
import { useFormKey } from '#/ui/forms/useKept'
import { pickPhoto } from './PhotoPicker'

type Photos = Partial<Record<Id, PickedImage>>

/** The photos of a form, by their subjects, such as a document's id. They are still there after a reload. */
export function useKeptPhotos() {
  const key = useFormKey()
  const [photos, setPhotos] = useState<Photos>(() =>
    Object.fromEntries(
      Object.entries(keptPhotos(key)).map(([subject, kept]) => [subject, kept && photoOf(kept)]),
    ),
  )

  /**
   * Shows a photo only after it has been saved. The driver may open the camera for the next one at once, and that may end
   * the page.
   */
  async function change(changes: Photos): Promise<void> {
    await keepPhotos(key, changes)
    setPhotos(before => ({ ...before, ...changes }))
  }

  function pick(subject: Id): void {
    pickPhoto(
      photo => change({ [subject]: photo }),
      // If the camera ends the page, the driver must find the form open again, even if he has entered nothing yet.
      isAway => keepEntry(key, 'isAtCamera', isAway || undefined),
    )
  }

  return {
    photos,
    pick,
    drop: (subjects: Id[]) => change(Object.fromEntries(subjects.map(subject => [subject, undefined]))),
  }
}
