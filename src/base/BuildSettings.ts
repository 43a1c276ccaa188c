// biome-ignore lint/style/noRestrictedImports: The build script owns the list of settings; only its types are taken.
import type { BuildTexts, RunSettings as Settings } from '../../scripts/buildSettings'

declare const __BUILD_TEXTS__: BuildTexts

/** The four texts fixed when the build is made. */
export const BuildSettings: Readonly<BuildTexts> = __BUILD_TEXTS__

/** Selects the edition record, the colour palette and the string tables. */
export const EditionKey = `${BuildSettings.APP_NAME}_${BuildSettings.COMPANY_ID}`

/** Addresses and keys of the build. They stand in the page as data, so that no key is part of the script. */
export const RunSettings: Readonly<Partial<Settings>> = JSON.parse(
  document.getElementById('settings')?.textContent || '{}',
)
