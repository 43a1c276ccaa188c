import { type ReactNode, useEffect, useEffectEvent, useState } from 'react'

/** What a mounted dialog hands to its host: the way to open and close it from code. */
export type DialogInstance<Options extends unknown[], Shown = void> = {
  showDialog(...options: Options): Shown
  hideDialog(): void
}

export type InstanceRef<Options extends unknown[], Shown = void> = {
  onRef?: (instance: DialogInstance<Options, Shown>) => void
}

/** Makes a component's instance, which stays the same while it is mounted, and hands it over once. */
export function useInstance<Options extends unknown[], Shown = void>(
  create: () => DialogInstance<Options, Shown>,
  onRef: InstanceRef<Options, Shown>['onRef'],
): DialogInstance<Options, Shown> {
  const [instance] = useState(create)
  const handOver = useEffectEvent(() => onRef?.(instance))
  useEffect(() => handOver(), [])
  return instance
}

/** Adds the operations that open and close the one registered instance from anywhere. */
export function appWide<Props extends InstanceRef<Options, Shown>, Options extends unknown[], Shown>(
  dialog: (props: Props & InstanceRef<Options, Shown>) => ReactNode,
) {
  const shared = Object.assign(dialog, {
    dialogInstance: undefined as DialogInstance<Options, Shown> | undefined,
    register(instance: DialogInstance<Options, Shown> | null | undefined): void {
      if (instance) shared.dialogInstance = instance
    },
    /** Returns what takes away just this one, where the dialog has such a thing. */
    show(...options: Options): Shown | undefined {
      return shared.dialogInstance?.showDialog(...options)
    },
    hide(): void {
      shared.dialogInstance?.hideDialog()
    },
  })
  return shared
}
