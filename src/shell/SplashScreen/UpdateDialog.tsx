import { AlertDialog } from '#/ui/dialogs/AlertDialog'
import { appWide, type InstanceRef } from '#/ui/dialogs/appWide'
import type { DialogOptions } from '#/ui/dialogs/useDialog'

/** An alert of its own: whatever hides or replaces the shared one must not let a forced update pass. */
export const UpdateDialog = appWide(({ onRef }: InstanceRef<[DialogOptions]>) => (
  <AlertDialog onRef={onRef} />
))
