import type { Plugin } from 'vite'

export function localBackend(): Plugin {
  return { name: 'local-backend' }
}
