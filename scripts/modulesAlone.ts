import type { Plugin } from 'vite'

/**
 * Sends modules without their source maps, which are three quarters of what a page would load. Tests tell their
 * positions all the same, as the maps stay with the server.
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
