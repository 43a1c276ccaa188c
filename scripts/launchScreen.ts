import edition from 'edition'
import { defaultEdition } from '#/config/edition/defaultEdition'
import type { Edition } from '#/config/edition/Edition'
import { Colors } from '#/config/look/Colors'
import { splashArt, splashGround } from '#/config/look/splash'

const { config }: Edition = edition
const settings = { ...defaultEdition, ...config }
const { width, height } = settings.splashImageSize

/** A percentage means the width of an upright phone, even while the phone is held sideways. */
const logoWidth = typeof width === 'number' ? `${width}px` : `min(${width}, ${Number.parseFloat(width)}vh)`

const places = {
  ic_splash: 'position:absolute;width:100%;height:100%',
  ic_splash_logo: `width:${logoWidth};height:${height}px`,
}

/** The name and the colours under which the phone lists the application. */
export const listing = {
  name: config.appDisplayName,
  colour: Colors.PrimaryColor700,
  ground: splashGround,
}

/** The edition's splash as HTML, which the page shows before any script has loaded. */
export function launchScreen(addressOf: (picture: string) => string): string {
  const art = splashArt(settings).map(
    ({ name, fit }) =>
      `<img data-name="${name}" src="${addressOf(name)}" style="${places[name]};object-fit:${fit}" alt="" fetchpriority="high">`,
  )
  return `<div id="launch" style="background:${splashGround}"><div>${art.join('')}</div></div>`
}
