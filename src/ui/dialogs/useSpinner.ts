import { useEffect } from 'react'
import { ProgressDialog } from './ProgressDialog'

/** Shows the spinner that blocks the whole screen, as long as the screen is busy and open. */
export function useSpinner(isBusy: boolean): void {
  useEffect(() => {
    if (!isBusy) return
    return ProgressDialog.show()
  }, [isBusy])
}
