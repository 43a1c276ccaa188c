import { type ReactNode, useEffect, useEffectEvent, useState } from 'react'

/** The functions that open and close a mounted dialog from code. */
export type DialogInstance<Options extends unknown[]> = {
  /** Some dialogs return a function that closes just what this call has shown. */
  showDialog(...options: Options): (() => void) | undefined
  hideDialog(): void
}

export type InstanceRef<Options extends unknown[]> = { onRef?: (instance: DialogInstance<Options>) => void }

/** Creates the functions that open and close a mounted dialog, only once, and passes them to `onRef`. */
export function useInstance<Options extends unknown[]>(
  create: () => DialogInstance<Options>,
  onRef: InstanceRef<Options>['onRef'],
): DialogInstance<Options> {
  const [instance] = useState(create)
  const handOver = useEffectEvent(() => onRef?.(instance))
  useEffect(() => handOver(), [])
  return instance
}

/**
 * Adds `show` and `hide` to a dialog component, so that it can be opened from anywhere. They work on the one instance
 * that has been registered.
 */
export function appWide<Props extends InstanceRef<Options>, Options extends unknown[]>(
  dialog: (props: Props & InstanceRef<Options>) => ReactNode,
) {
  const shared = Object.assign(dialog, {
    dialogInstance: undefined as DialogInstance<Options> | undefined,
    register(instance: DialogInstance<Options> | null | undefined): void {
      if (instance) shared.dialogInstance = instance
    },
    /** Returns a function that closes just what this call has shown. */
    show(...options: Options): () => void {
      return shared.dialogInstance?.showDialog(...options) ?? (() => {})
    },
    hide(): void {
      shared.dialogInstance?.hideDialog()
    },
  })
  return shared
}
