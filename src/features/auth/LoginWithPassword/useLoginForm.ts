import type { Id } from '#/base/ids'
import type { CountryRecord } from '#/config/look/countries'
import { useForm } from '#/ui/forms/useForm'
import { useKept } from '#/ui/forms/useKept'
import type { StoreProps } from '#/ui/screen/WarpperComponent'

/**
 * What the driver has entered, and whether he is already asked for his password. After a reload everything but the
 * password is filled in again.
 */
export function useLoginForm({ session, setSession }: Pick<StoreProps, 'session' | 'setSession'>) {
  const [phone_number, keepPhone] = useKept('phone_number', '')
  const form = useForm({ phone_number, password: '' })
  const [country, setCountry] = useKept('country', session.default_country)
  const [passwordFieldEnabled, setPasswordFieldEnabled] = useKept('passwordFieldEnabled', false)
  /** The owner of the phone number, once the server has named him. */
  const [user, setUser] = useKept<{ id: Id } | undefined>('user', undefined)
  const dial_code = country?.code ?? ''

  const askForPassword = (isAsked: boolean, owner?: { id: Id }) => {
    setPasswordFieldEnabled(isAsked)
    setUser(owner)
  }

  /** Else the next driver would find the password of this one in the field, as dots. */
  const forgetOwner = () => {
    askForPassword(false)
    form.set('password', '')
  }

  return {
    ...form,
    country,
    dial_code,
    passwordFieldEnabled,
    user,
    askForPassword,

    onPhoneChanged(phone: string) {
      // A browser that fills in the password may write the same number in another form.
      if (phone === phone_number) return
      form.set('phone_number', phone)
      keepPhone(phone)
      forgetOwner()
    },

    onCountrySelected(chosen: CountryRecord) {
      // With another dial code the number belongs to another driver.
      if (chosen.code !== dial_code) forgetOwner()
      setCountry(chosen)
      setSession('default_country', chosen)
    },
  }
}
