import { useState } from 'react'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { type CountryRecord, countryOfNumber } from '#/config/look/countries'
import { NavigationService } from '#/core/navigation/NavigationService'

type Props = {
  hasCountry?: boolean
  country?: CountryRecord
  onSelectCountry?: (country: CountryRecord) => void
}

/** The props of a phone field whose country the driver chooses from the list, or enters as the number's dial code. */
export const countryField = (
  country: CountryRecord | undefined,
  onSelect: (chosen: CountryRecord) => void,
) => ({
  hasCountry: true,
  country,
  onSelectCountry: onSelect,
  onClickCountry: () => NavigationService.navigate('SelectCountry', { onSelect }),
})

/**
 * Takes the dial code off a number such as "+919876543210", and chooses its country. If that is unknown, or may not be
 * chosen, the number stays whole, and the form refuses it. Gives nothing for other fields.
 */
export function useDialCode({ hasCountry, country, onSelectCountry }: Props) {
  /** The country that a dial code has replaced. It comes back if the driver removes the code again. */
  const [replaced, setReplaced] = useState<CountryRecord>()

  function ownerOf(text: string): CountryRecord | undefined {
    const owner = text.startsWith('+') ? countryOfNumber(text, replaced ?? country) : undefined
    const canChoose = onSelectCountry && !EditionConfig.disabledCountrySelection
    return canChoose || owner?.code === country?.code ? owner : undefined
  }

  if (!hasCountry) return undefined
  return {
    readNumber: (text: string) => text.slice(ownerOf(text)?.code.length ?? 0),

    chooseOwner(text: string): void {
      const owner = ownerOf(text)
      const chosen = owner ?? replaced
      if (!chosen || chosen.shortName === country?.shortName) return
      setReplaced(owner && (replaced ?? country))
      onSelectCountry?.(chosen)
    },

    keepOwner: () => setReplaced(undefined),
  }
}
