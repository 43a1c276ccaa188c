import { useState } from 'react'
import type { Id } from '#/base/ids'
import { keepPhotos, keptPhotos } from '#/core/store/keptForm'
import { type PickedImage, photoOf } from '#/platform/photos'
import { useFormKey } from '#/ui/forms/useKept'
import { pickPhoto } from './PhotoPicker'

type Photos = Partial<Record<Id, PickedImage>>

/** The photos of a form, by what they show. They come back with the screen when the page is reloaded. */
export function useKeptPhotos() {
  const key = useFormKey()
  const [photos, setPhotos] = useState<Photos>(() =>
    Object.fromEntries(
      Object.entries(keptPhotos(key)).map(([subject, kept]) => [subject, kept && photoOf(kept)]),
    ),
  )

  /** A photo that shows is kept: the driver may open the camera for the next one at once. */
  async function change(changes: Photos): Promise<void> {
    await keepPhotos(key, changes)
    setPhotos(before => ({ ...before, ...changes }))
  }

  return {
    photos,
    pick: (subject: Id) => pickPhoto(photo => change({ [subject]: photo })),
    drop: (subjects: Id[]) => change(Object.fromEntries(subjects.map(subject => [subject, undefined]))),
  }
}
