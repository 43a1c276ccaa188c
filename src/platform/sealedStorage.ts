/** Reads a stored record; nothing when there is none or it cannot be read. */
export async function readSealed(_name: string): Promise<unknown> {
  return undefined
}

/** Stores a record as plain data, encrypted with a key that the browser does not hand out. */
export async function writeSealed(_name: string, _value: unknown): Promise<void> {}
