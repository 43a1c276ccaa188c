import { useState } from 'react'
import type { Id } from '#/base/ids'
import type { CountryRecord } from '#/config/look/countries'
import { useForm } from '#/ui/forms/useForm'
import type { StoreProps } from '#/ui/screen/WarpperComponent'

/** What the driver has entered, and whether he is asked for his password yet. */
export function useLoginForm({ session, setSession }: Pick<StoreProps, 'session' | 'setSession'>) {
  const form = useForm({ phone_number: '', password: '' })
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
    ...form,
    country,
    dial_code,
    passwordFieldEnabled,
    user,
    askForPassword,

    onPhoneChanged(phone: string) {
      form.set('phone_number', phone)
      askForPassword(false)
    },

    onCountrySelected(chosen: CountryRecord) {
      // With another dial code it is another driver's number.
      if (chosen.code !== dial_code) askForPassword(false)
      setCountry(chosen)
      setSession('default_country', chosen)
    },
  }
}
