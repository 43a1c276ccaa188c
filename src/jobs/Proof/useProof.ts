import { useFocusEffect } from '@react-navigation/native'
import { useCallback, useEffect, useRef, useState } from 'react'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { handleAndroidBackButton } from '#/core/navigation/AndroidBackButton'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { RouteParams } from '#/core/navigation/RouteParams'
import type { ProofDraft, ProofFile } from '#/core/records/delivery'
import { serverTime } from '#/platform/phoneClock'
import { noteUnsaved } from '#/platform/unsaved'
import { pickPhoto } from '#/ui/photos/PhotoPicker'
import { useLatest } from '#/ui/useLatest'

const toSignatureFile = (encoded: string): ProofFile => ({
  base64: encoded.replace(/\s/g, ''),
  fileName: `${serverTime()}.png`,
})

/** Collects a photo or a signature. In some editions it collects both and a note, if the caller accepts them. */
export function useProof(params: RouteParams['ParcelSelectImage']) {
  const { draft: first = {}, onChange, onGiveUp, onSubmitClicked, onAllSubmit } = params
  const [draft, setDraft] = useState(first)
  const isClosed = useRef(false)
  const isSingle = EditionConfig.parcelImageOptional || !onAllSubmit
  const { photo, signature, note = '' } = draft
  // Also while the customer signs.
  useEffect(noteUnsaved, [])

  // The camera and the signature pad answer long after they were opened, when the screen has been drawn again.
  const add = useLatest((piece: ProofDraft) => {
    if (isClosed.current) return
    const next = isSingle ? piece : { ...draft, ...piece }
    setDraft(next)
    onChange?.(next)
  })

  function close(then: () => void): void {
    if (isClosed.current) return
    isClosed.current = true
    NavigationService.goBack()
    then()
  }

  /** Closes the screen and drops what the driver has added since it opened. */
  const giveUp = useLatest(() =>
    close(() => {
      onChange?.(first)
      onGiveUp?.()
    }),
  )
  useFocusEffect(
    useCallback(
      () =>
        handleAndroidBackButton(() => {
          giveUp()
          return true
        }),
      [giveUp],
    ),
  )

  function handOver(): void {
    const signed = signature ? toSignatureFile(signature) : undefined
    const one = photo ?? signed
    if (isSingle && one) onSubmitClicked?.(one)
    else if (photo && signed) onAllSubmit?.(photo, signed, note)
  }

  return {
    isSingle,
    photo,
    signature,
    note,
    isComplete: isSingle ? !!(photo || signature) : !!(photo && signature && note.trim()),
    giveUp,
    pickPhoto: () => pickPhoto(({ base64, fileName }) => add({ photo: { base64, fileName } })),
    askSignature: () =>
      NavigationService.navigate('ESignature', { onSave: ({ encoded }) => add({ signature: encoded }) }),
    onChangeNote: (text: string) => add({ note: text }),
    onNext: () => close(handOver),
  }
}
