import { type ReactNode, useEffect, useEffectEvent, useState } from 'react'

/** What a mounted dialog hands to its host: the way to open and close it from code. */
export type DialogInstance<Options extends unknown[]> = {
  /** Returns what takes away just this one, where the dialog tells one from another. */
  showDialog(...options: Options): (() => void) | undefined
  hideDialog(): void
}

export type InstanceRef<Options extends unknown[]> = { onRef?: (instance: DialogInstance<Options>) => void }

/** Makes a component's instance, which stays the same while it is mounted, and hands it over once. */
export function useInstance<Options extends unknown[]>(
  create: () => DialogInstance<Options>,
  onRef: InstanceRef<Options>['onRef'],
): DialogInstance<Options> {
  const [instance] = useState(create)
  const handOver = useEffectEvent(() => onRef?.(instance))
  useEffect(() => handOver(), [])
  return instance
}

/** Adds the operations that open and close the one registered instance from anywhere. */
export function appWide<Props extends InstanceRef<Options>, Options extends unknown[]>(
  dialog: (props: Props & InstanceRef<Options>) => ReactNode,
) {
  const shared = Object.assign(dialog, {
    dialogInstance: undefined as DialogInstance<Options> | undefined,
    register(instance: DialogInstance<Options> | null | undefined): void {
      if (instance) shared.dialogInstance = instance
    },
    /** Returns the function that takes away just this one. */
    show(...options: Options): () => void {
      return shared.dialogInstance?.showDialog(...options) ?? (() => {})
    },
    hide(): void {
      shared.dialogInstance?.hideDialog()
    },
  })
  return shared
}
