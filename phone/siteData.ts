/** Works like the browser's own storage, but keeps its texts only until the page ends. */
const createStorage = (): Storage =>
  Object.create({
    get length() {
      return Object.keys(this).length
    },
    key(place: number) {
      return Object.keys(this)[place] ?? null
    },
    getItem(name: string) {
      return Object.hasOwn(this, name) ? (this as Record<string, string>)[name] : null
    },
    setItem(name: string, text: unknown) {
      Object.assign(this, { [name]: String(text) })
    },
    removeItem(name: string) {
      delete (this as Record<string, unknown>)[name]
    },
    clear() {
      for (const name of Object.keys(this)) delete (this as Record<string, unknown>)[name]
    },
  })

// If the driver has forbidden sites to store data, the first access to the browser's storage throws, and the application
// would not start. So it is replaced.
for (const name of ['localStorage', 'sessionStorage'] as const) {
  try {
    window[name].getItem('')
  } catch {
    Object.defineProperty(window, name, { value: createStorage(), configurable: true })
  }
}
