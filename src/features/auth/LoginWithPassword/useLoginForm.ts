import { useState } from 'react'
import type { Id } from '#/base/ids'
import type { CountryRecord } from '#/config/look/countries'
import type { StoreProps } from '#/ui/screen/WarpperComponent'

type Field = 'phone_number' | 'password'

/** What the driver has entered, and whether he is asked for his password yet. */
export function useLoginForm({ session, setSession }: Pick<StoreProps, 'session' | 'setSession'>) {
  const [texts, setTexts] = useState<Record<Field, string>>({ phone_number: '', password: '' })
  const [errors, setErrors] = useState<Partial<Record<Field, string>>>({})
  const [country, setCountry] = useState(session.default_country)
  const [passwordFieldEnabled, setPasswordFieldEnabled] = useState(false)
  /** Whose number it is, once it is known that he has a password. */
  const [user, setUser] = useState<{ id: Id }>()
  const dial_code = country?.code ?? ''

  const askForPassword = (isAsked: boolean, owner?: { id: Id }) => {
    setPasswordFieldEnabled(isAsked)
    setUser(owner)
  }

  return {
    texts,
    errors,
    setErrors,
    country,
    dial_code,
    passwordFieldEnabled,
    user,
    askForPassword,

    onTextChanged(field: Field, text: string) {
      setTexts(known => ({ ...known, [field]: text }))
      setErrors(known => ({ ...known, [field]: undefined }))
      if (field === 'phone_number') askForPassword(false)
    },

    onCountrySelected(chosen: CountryRecord) {
      // With another dial code it is another driver's number.
      if (chosen.code !== dial_code) askForPassword(false)
      setCountry(chosen)
      setSession('default_country', chosen)
    },
  }
}
