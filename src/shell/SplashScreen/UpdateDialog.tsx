import { AlertDialog } from '#/ui/dialogs/AlertDialog'
import { appWide, type InstanceRef } from '#/ui/dialogs/appWide'
import type { DialogOptions } from '#/ui/dialogs/useDialog'

/**
 * The dialog for updates. It is not the shared alert, which something else could hide or replace, and a forced update
 * must stay.
 */
export const UpdateDialog = appWide(({ onRef }: InstanceRef<[DialogOptions]>) => (
  <AlertDialog onRef={onRef} />
))
