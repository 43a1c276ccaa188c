import type { Plugin } from 'vite'

const REQUIRE = "require('react-native-screens')"

/**
 * The navigators load the package of screens with `require`. The bundler cannot tell what such a call needs, so the
 * whole package, with every view that any screen uses, would end up in the first script. This imports only what the
 * navigators use.
 */
export function importedScreens(): Plugin {
  return {
    name: 'imported-screens',
    apply: 'build',
    transform: {
      filter: { id: /@react-navigation/, code: REQUIRE },
      handler(code) {
        const used = new Set(
          Array.from(code.matchAll(/\bScreens\??\.([A-Z]\w+|screensEnabled)/g), ([, name]) => name),
        )
        const names = `{ ${[...used].join(', ')} }`
        return {
          code: `import ${names} from 'react-native-screens';${code.replace(REQUIRE, names)}`,
          map: null,
        }
      },
    },
  }
}
