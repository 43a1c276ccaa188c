import { useRoute } from '@react-navigation/native'
import { useEffect, useEffectEvent, useState } from 'react'
import { keepEntry, keptEntry, openForm } from '#/core/store/keptForm'

/**
 * Begins to keep the screen's form, so that it opens again after a reload. Returns the key under which its values are
 * kept.
 */
export function useFormKey(): string {
  const { key, name, params } = useRoute()
  const open = useEffectEvent(() => openForm({ key, name, params }))
  useEffect(() => open(), [])
  return key
}

/**
 * The kept value. If it is a record, missing fields get their initial values, because an older build may not have had
 * them.
 */
const laidOver = <Value>(initial: Value, kept: unknown): Value =>
  (typeof initial === 'object' && kept ? { ...initial, ...kept } : (kept ?? initial)) as Value

/** Like `useState`, for something that the driver enters. The value is still there after a reload. */
export function useKept<Value>(name: string, initial: Value) {
  const key = useFormKey()
  const [value, setValue] = useState(() => laidOver(initial, keptEntry(key, name)))
  const [first] = useState(value)
  useEffect(() => {
    // A value with which the form began is no entry, unless the driver has come back to it.
    if (value !== first || keptEntry(key, name) !== undefined) keepEntry(key, name, value)
  }, [key, name, value, first])
  return [value, setValue] as const
}
