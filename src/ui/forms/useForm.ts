import { type Dispatch, type SetStateAction, useState } from 'react'
import type { View } from 'react-native'
import { revealField } from '#/platform/elements'
import { useKept } from './useKept'

type Texts<Name extends string> = Record<Name, string>

function useFormOf<Name extends string>([values, setValues]: readonly [
  Texts<Name>,
  Dispatch<SetStateAction<Texts<Name>>>,
]) {
  const [errors, setErrors] = useState<Partial<Record<Name, string>>>({})
  const [views] = useState(() => new Map<Name, View | null>())

  /** Changes a text and removes its error. */
  function set(name: Name, text: string): void {
    setValues(before => ({ ...before, [name]: text }))
    setErrors(before => ({ ...before, [name]: undefined }))
  }

  return {
    values,
    set,
    /**
     * Shows an error under a field and scrolls to it. It returns false, so that a check can end with `return
     * form.refuse(…)`.
     */
    refuse(name: Name, error: string): false {
      setErrors(before => ({ ...before, [name]: error }))
      revealField(views.get(name))
      return false
    },
    field: (name: Name) => ({
      value: values[name],
      error: errors[name],
      onChangeText: (text: string) => set(name, text),
      containerRef(view: View | null): void {
        views.set(name, view)
      },
    }),
  }
}

/** The texts of a form and their errors. A field is `<CustomTextInput {...form.field('email')} />`. */
export const useForm = <Name extends string>(initial: Texts<Name>) => useFormOf(useState(initial))

/** Like `useForm`, but the texts are still there after a reload. If a screen has two forms, give them different names. */
export const useKeptForm = <Name extends string>(initial: Texts<Name>, name = 'texts') =>
  useFormOf(useKept(name, initial))

export type Form<Name extends string> = ReturnType<typeof useForm<Name>>
