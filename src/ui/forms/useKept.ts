import { useRoute } from '@react-navigation/native'
import { useEffect, useEffectEvent, useState } from 'react'
import { keepEntry, keptEntry, openForm } from '#/core/store/keptForm'

/** Has the screen's form kept from now on, and gives the key by which its entries are known. */
export function useFormKey(): string {
  const { key, name, params } = useRoute()
  const open = useEffectEvent(() => openForm({ key, name, params }))
  useEffect(() => open(), [])
  return key
}

/** A newer build may know of members that an older one has not kept. */
const laidOver = <Value>(initial: Value, kept: unknown): Value =>
  (typeof initial === 'object' && kept ? { ...initial, ...kept } : (kept ?? initial)) as Value

/** Like `useState`, for what the driver enters. It comes back with the screen when the page is reloaded. */
export function useKept<Value>(name: string, initial: Value) {
  const key = useFormKey()
  const [value, setValue] = useState(() => laidOver(initial, keptEntry(key, name)))
  useEffect(() => keepEntry(key, name, value), [key, name, value])
  return [value, setValue] as const
}
