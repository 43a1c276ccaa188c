import type { Plugin } from 'vite'

/**
 * Sends the modules to the tests' pages without source maps, which are three quarters of all that a page would load.
 * Failed tests still name the right lines, because the server keeps the maps.
 */
export const modulesAlone = (): Plugin => ({
  name: 'modules-alone',
  configureServer({ environments: { client } }) {
    const transform = client.transformRequest.bind(client)
    client.transformRequest = async url => {
      const module = await transform(url)
      return module && { ...module, map: { mappings: '' } }
    }
  },
})
