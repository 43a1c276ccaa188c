import type { EditionRecord } from '#/config/edition/EditionRecord'
import { Colors } from './Colors'

type Settings = Pick<EditionRecord, 'showSplashImage' | 'gifSplash' | 'showSplashLogo'>

/** A picture of the splash. The logo keeps its own size; any other picture fills the screen. */
type SplashPicture = { readonly name: 'ic_splash' | 'ic_splash_logo'; readonly fit: 'contain' | 'cover' }

export const splashGround = Colors.splashBg ?? Colors.Defaultwhite

/**
 * The edition's splash pictures, the one at the back first. The page shows them before its script has loaded, and the
 * splash screen afterwards.
 */
export function splashArt({ showSplashImage, gifSplash, showSplashLogo }: Settings): SplashPicture[] {
  const logo = { name: 'ic_splash_logo', fit: 'contain' } as const
  if (!showSplashImage) return [logo]
  if (gifSplash) return [{ name: 'ic_splash', fit: 'contain' }]
  return [{ name: 'ic_splash', fit: 'cover' }, ...(showSplashLogo ? [logo] : [])]
}
