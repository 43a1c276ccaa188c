/** Holds texts by their names, as the browser's own storage does, for as long as the page lives. */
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

// Where the driver's browser keeps no data of sites, the first touch of its storage would end the application.
for (const name of ['localStorage', 'sessionStorage'] as const) {
  try {
    window[name].getItem('')
  } catch {
    Object.defineProperty(window, name, { value: createStorage(), configurable: true })
  }
}
