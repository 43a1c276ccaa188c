/*
 * Checks in a browser that the call button takes its accessible name from the strings of the
 * chosen language.
 */
import { afterEach, expect, test } from 'vitest'
import { render } from 'vitest-browser-react'
import { EnglishStrings } from '#/strings/EnglishStrings'
import { Strings } from '#/strings/Strings'
import { button } from '#/testing/controls'
import { CustomerRow } from './CustomerRow'

// The strings are shared, so the Spanish ones must not outlast the test.
afterEach(() => Strings.setContent({ en: EnglishStrings }))

test('the call button is named in the language of the driver', async () => {
  Strings.setContent({ en: EnglishStrings, es: { CallTitle: 'Llamar' } })
  Strings.setLanguage('es')
  // With an empty number there would be no call button to find.
  await render(<CustomerRow isLoading={false} name="Ada" number="5550100" />)
  await expect.element(button('Llamar')).toBeVisible()
})
