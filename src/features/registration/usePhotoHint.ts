import { useEffect, useState } from 'react'

const DELAY = 300

/** The tooltip that says what a step's photo must show. If wanted, it opens by itself once the screen has slid in. */
export function usePhotoHint(opensByItself: boolean | undefined) {
  const [visible, setVisible] = useState(false)
  useEffect(() => {
    if (!opensByItself) return
    const timer = setTimeout(() => setVisible(true), DELAY)
    return () => clearTimeout(timer)
  }, [opensByItself])
  return {
    tooltip: { visible, isBelow: true, onClose: () => setVisible(false) },
    open: () => setVisible(true),
  }
}
