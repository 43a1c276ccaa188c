// biome-ignore lint/style/noRestrictedImports: The build script owns the list of settings; only its types are taken.
import type { BuildTexts, RunSettings as Settings } from '../../scripts/buildSettings'

declare const __BUILD_TEXTS__: BuildTexts

/** The four texts fixed when the build is made. */
export const BuildSettings: Readonly<BuildTexts> = __BUILD_TEXTS__

/** Addresses and keys of the build. They stand in the page as data, so that no key is part of the script. */
export const RunSettings: Readonly<Partial<Settings>> = JSON.parse(
  // biome-ignore lint/style/noRestrictedGlobals: The platform itself needs them.
  document.getElementById('settings')?.textContent || '{}',
)
